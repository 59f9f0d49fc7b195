import { setTimeout as sleep } from 'node:timers/promises'
import type { Asker } from './turns.ts'

interface Guest {
  asker: Asker
  size: number
  leave(): void
}

const PATIENCE_MS = 1000
const LOOK_EVERY_MS = 20
/** Who wants no more than this part of what another holds needn't wait for him. */
const LITTLE = 0.1

/**
 * Shares out what there is only so much of, such as memory. Everybody gets what he asks for while there is room, and
 * mostly it is free again in a moment. Otherwise the line that holds the most gives way, and on one's own line the account
 * that does; at once to those who want little, so nobody can take the place of others by holding on to his.
 */
export function createRoom(size: number) {
  const guests = new Set<Guest>()
  let free = size

  /** Sends the largest guest of the greediest away; false when he who asks would have more than `part` of what that one holds. */
  function makeRoom(asker: Asker, wanted: number, part: number): boolean {
    let among = [...guests].sort((a, b) => b.size - a.size)
    for (const by of ['line', 'account'] as const) {
      const held = new Map<string | undefined, number>()
      for (const guest of among) held.set(guest.asker[by], (held.get(guest.asker[by]) ?? 0) + guest.size)
      const [greediest, most] = [...held].reduce((one, other) => (other[1] > one[1] ? other : one), ['', 0])
      among = among.filter((guest) => guest.asker[by] === greediest)
      if (greediest === asker[by]) continue
      if (most * part <= (held.get(asker[by]) ?? 0) + wanted) return false
      among[0]?.leave()
      return true
    }
    return false
  }

  /** The result gives the room back; null when there is none. `leave` is called when somebody else needs it. */
  return async (asker: Asker, wanted: number, leave: () => void): Promise<(() => void) | null> => {
    for (const until = Date.now() + PATIENCE_MS; wanted > free; ) {
      const isLate = Date.now() >= until
      if (makeRoom(asker, wanted, isLate ? 1 : LITTLE)) continue
      if (isLate) return null
      await sleep(LOOK_EVERY_MS)
    }
    const release = () => {
      if (guests.delete(guest)) free += wanted
    }
    const guest: Guest = {
      asker,
      size: wanted,
      leave() {
        release()
        leave()
      },
    }
    guests.add(guest)
    free -= wanted
    return release
  }
}
