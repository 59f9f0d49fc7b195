interface Guest {
  size: number
  leave(): void
}

/**
 * Shares out what there is only so much of, such as memory. Everybody gets what he asks for while there is room; then
 * whoever holds the most gives way, so nobody can take the place of others by holding on to his.
 */
export function createRoom(size: number) {
  const held = new Map<string, { total: number; guests: Set<Guest> }>()
  let free = size

  /** Lets his largest guest go; false when he who asks holds the most himself. */
  function makeRoom(asker: string, wanted: number): boolean {
    const own = (held.get(asker)?.total ?? 0) + wanted
    const [greediest] = [...held].sort(([, a], [, b]) => b.total - a.total)
    if (!greediest || greediest[0] === asker || greediest[1].total <= own) return false
    const [largest] = [...greediest[1].guests].sort((a, b) => b.size - a.size)
    largest?.leave()
    return true
  }

  /** The result gives the room back; null when there is none. `leave` has to see to that soon when it is called. */
  return function enter(asker: string, wanted: number, leave: () => void): (() => void) | null {
    while (wanted > free) if (!makeRoom(asker, wanted)) return null
    const own = held.get(asker) ?? { total: 0, guests: new Set() }
    held.set(asker, own)
    const release = () => {
      if (!own.guests.delete(guest)) return
      free += wanted
      own.total -= wanted
      if (!own.guests.size) held.delete(asker)
    }
    const guest = {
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
