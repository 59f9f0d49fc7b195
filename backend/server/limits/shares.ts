/** Who keeps something open, such as a connection. */
export interface Holder {
  line: string
  /** Null for visitors, who count as one account; nothing until he has said who he is. */
  account?: string | null
}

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
    const accounts = new Map<H['account'], { held: number; own: H[] }>()
    for (const [holder, amount] of holders) {
      const account = accounts.get(holder.account) ?? { held: 0, own: [] }
      account.held += amount
      account.own.push(holder)
      accounts.set(holder.account, account)
    }
    const [greediest] = [...accounts.values()].sort((one, other) => other.held - one.held)
    const isUnknown = greediest?.own[0]?.account === undefined
    // Who means well says at once who he is, so of the others the oldest goes.
    return isUnknown ? greediest?.own[0] : greediest?.own.at(-1)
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
