import { setTimeout as sleep } from 'node:timers/promises'
import type { Asker } from './fair-queue.ts'

interface Piece {
  asker: Asker
  size: number
  giveUp(): void
}

const PATIENCE_MS = 1000
const LOOK_EVERY_MS = 20
/** Whoever wants no more than this part of what the greediest holds gets it at once. */
const LITTLE = 0.1

/**
 * Shares out what there is only so much of, such as memory. Everybody gets what he asks for while there is room, and
 * mostly it is free again in a moment. Otherwise the line that holds the most loses its largest piece, and on the asker's
 * own line the account that holds the most.
 */
export function createRoom(size: number) {
  const pieces = new Set<Piece>()
  let free = size

  /** Who holds the most: of all lines, and of the accounts of that one. Thousands may wait for it to change. */
  let ranking: ReturnType<typeof rank> | undefined
  function rank() {
    let among = [...pieces].sort((a, b) => b.size - a.size)
    return (['line', 'account'] as const).map((by) => {
      const held = new Map<string | undefined, number>()
      for (const piece of among) held.set(piece.asker[by], (held.get(piece.asker[by]) ?? 0) + piece.size)
      const [greediest, most] = [...held].reduce((one, other) => (other[1] > one[1] ? other : one), ['', 0])
      among = among.filter((piece) => piece.asker[by] === greediest)
      return { by, held, greediest, most, largest: among[0] }
    })
  }

  /** Takes the largest piece from the greediest, unless the asker would then have more than `part` of what that one holds. */
  function makeRoom(asker: Asker, wanted: number, part: number): boolean {
    ranking ??= rank()
    for (const { by, held, greediest, most, largest } of ranking) {
      if (greediest === asker[by]) continue
      if (most * part <= (held.get(asker[by]) ?? 0) + wanted) return false
      largest?.giveUp()
      return true
    }
    return false
  }

  /** The result gives the room back; null when there is none. `leave` is called when somebody else needs it. */
  return async (asker: Asker, wanted: number, leave: () => void): Promise<(() => void) | null> => {
    for (const until = performance.now() + PATIENCE_MS; wanted > free; ) {
      const isLate = performance.now() >= until
      if (makeRoom(asker, wanted, isLate ? 1 : LITTLE)) continue
      if (isLate) return null
      await sleep(LOOK_EVERY_MS)
    }
    const release = () => {
      if (!pieces.delete(piece)) return
      free += wanted
      ranking = undefined
    }
    const piece: Piece = {
      asker,
      size: wanted,
      giveUp() {
        release()
        leave()
      },
    }
    pieces.add(piece)
    free -= wanted
    ranking = undefined
    return release
  }
}
