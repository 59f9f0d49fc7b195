import { statfs } from 'node:fs/promises'

const MB = 1024 ** 2
const GB = 1024 * MB
const LOOK_EVERY_MS = 5000

/**
 * Tells when so little of the disk is left that it has to be kept for what is small and urgent: a disk that is full
 * stops every tournament.
 */
export function watchDisk(folder: string) {
  let isScarce = false
  let lookedAt = Number.NEGATIVE_INFINITY
  return async (): Promise<boolean> => {
    if (performance.now() - lookedAt > LOOK_EVERY_MS) {
      lookedAt = performance.now()
      const { bavail, blocks, bsize } = await statfs(folder)
      const left = bavail * bsize
      const wasScarce = isScarce
      isScarce = left < Math.min(GB, (blocks * bsize) / 20)
      if (isScarce && !wasScarce)
        console.warn(
          `The disk with ${folder} is nearly full: ${Math.round(left / MB)} MB are left. Files and long lists are refused until there is room`,
        )
    }
    return isScarce
  }
}
