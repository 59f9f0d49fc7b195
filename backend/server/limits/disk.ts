import { statfs } from 'node:fs/promises'

const GB = 1024 ** 3
const LOOK_EVERY_MS = 5000

/**
 * Tells when so little of the disk is left that it has to be kept for what is small and urgent: a disk that is full
 * stops every tournament.
 */
export function watchDisk(folder: string) {
  let isScarce = false
  let lookedAt = 0
  return async (): Promise<boolean> => {
    if (Date.now() - lookedAt > LOOK_EVERY_MS) {
      lookedAt = Date.now()
      const { bavail, blocks, bsize } = await statfs(folder)
      isScarce = bavail * bsize < Math.min(GB, (blocks * bsize) / 20)
    }
    return isScarce
  }
}
