/** Who keeps something open, such as a connection. */
export interface Holder {
  line: string
  /** Null for visitors, who count as one account; nothing until he has said who he is. */
  account?: string | null
  /** For whom he works. Accounts cost nothing, but few clubs can be founded on a line. */
  club?: unknown
}

/** So much of a club's people counts as one of somebody else: the screens of a hall. */
const OF_CLUB = 100

/**
 * Shares out what a line may have open. When that is too much, the account that has the most of it loses what it opened
 * last. So nobody on a hall's Wi-Fi takes anything from the others there. `giveUp` ends all that a holder has.
 */
export function createShares<H extends Holder>(most: number, giveUp: (holder: H) => void) {
  const lines = new Map<string, { total: number; holders: Map<H, number> }>()

  function remove(holder: H, amount = Number.POSITIVE_INFINITY) {
    const line = lines.get(holder.line)
    const held = line?.holders.get(holder)
    if (!line || held === undefined) return
    line.total -= Math.min(amount, held)
    if (amount < held) line.holders.set(holder, held - amount)
    else line.holders.delete(holder)
    if (!line.holders.size) lines.delete(holder.line)
  }

  function findLoser(holders: Map<H, number>): H | undefined {
    const accounts = new Map<unknown, { held: number; own: H[]; isUnknown: boolean }>()
    for (const [holder, amount] of holders) {
      const { club, account } = holder
      const one = accounts.get(club ?? account) ?? { held: 0, own: [], isUnknown: account === undefined }
      one.held += club ? amount / OF_CLUB : amount
      one.own.push(holder)
      accounts.set(club ?? account, one)
    }
    // Of those who have as much, the last who came: a thousand accounts take nothing from who was there before.
    const [greediest] = [...accounts.values()]
      .reverse()
      .sort((one, other) => other.held - one.held || Number(one.isUnknown) - Number(other.isUnknown))
    // Who means well says at once who he is, so of the others the oldest goes.
    return greediest?.isUnknown ? greediest.own[0] : greediest?.own.at(-1)
  }

  return {
    /** False, and nothing is counted, where the holder himself would lose it. */
    add(holder: H, amount = 1): boolean {
      const line = lines.get(holder.line) ?? { total: 0, holders: new Map<H, number>() }
      lines.set(holder.line, line)
      line.total += amount
      line.holders.set(holder, (line.holders.get(holder) ?? 0) + amount)
      while (line.total > most) {
        const loser = findLoser(line.holders)
        if (!loser || loser === holder) {
          remove(holder, amount)
          return false
        }
        remove(loser)
        giveUp(loser)
      }
      return true
    },
    /** Without an amount all that he has. */
    remove,
  }
}
