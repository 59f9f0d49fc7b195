import { setTimeout as sleep } from 'node:timers/promises'

interface Guest {
  size: number
  leave(): void
}

const PATIENCE_MS = 1000
const LOOK_EVERY_MS = 20
/** Who wants no more than this part of what another holds needn't wait for him. */
const LITTLE = 0.1

/**
 * Shares out what there is only so much of, such as memory. Everybody gets what he asks for while there is room, and
 * mostly it is free again in a moment. Otherwise whoever holds the most gives way, and at once to those who want little,
 * so nobody can take the place of others by holding on to his.
 */
export function createRoom(size: number) {
  const held = new Map<string, { total: number; guests: Set<Guest> }>()
  let free = size

  /** Sends the largest guest of the greediest away; false when he who asks would have more than `part` of what that one holds. */
  function makeRoom(asker: string, wanted: number, part: number): boolean {
    const own = (held.get(asker)?.total ?? 0) + wanted
    const [greediest] = [...held].sort(([, a], [, b]) => b.total - a.total)
    if (!greediest || greediest[0] === asker || greediest[1].total * part <= own) return false
    const [largest] = [...greediest[1].guests].sort((a, b) => b.size - a.size)
    largest?.leave()
    return true
  }

  /** The result gives the room back; null when there is none. `leave` is called when somebody else needs it. */
  return async (asker: string, wanted: number, leave: () => void): Promise<(() => void) | null> => {
    for (const until = Date.now() + PATIENCE_MS; wanted > free; ) {
      const isLate = Date.now() >= until
      if (makeRoom(asker, wanted, isLate ? 1 : LITTLE)) continue
      if (isLate) return null
      await sleep(LOOK_EVERY_MS)
    }
    const own = held.get(asker) ?? { total: 0, guests: new Set() }
    held.set(asker, own)
    const release = () => {
      if (!own.guests.delete(guest)) return
      free += wanted
      own.total -= wanted
      if (!own.guests.size && held.get(asker) === own) held.delete(asker)
    }
    const guest: Guest = {
      size: wanted,
      leave() {
        release()
        leave()
      },
    }
    own.guests.add(guest)
    own.total += wanted
    free -= wanted
    return release
  }
}
