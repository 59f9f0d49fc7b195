/** What somebody has put in during a hand. */
export interface Stake {
  seat: number
  total: number
  isFolded: boolean
}

export interface Pot {
  amount: number
  /** Who can win it. */
  seats: readonly number[]
}

/** What nobody has matched was never at stake: it goes back before the pots are counted. */
export function findUncalled(stakes: readonly Stake[]): { seat: number; amount: number } | null {
  const [most, next] = [...stakes].sort((one, other) => other.total - one.total)
  const amount = (most?.total ?? 0) - (next?.total ?? 0)
  return most && !most.isFolded && amount > 0 ? { seat: most.seat, amount } : null
}

/** One pot for each distinct total of those still in; what the others left lies in the pots that it reached. */
export function buildPots(stakes: readonly Stake[]): Pot[] {
  const alive = stakes.filter(({ isFolded }) => !isFolded)
  const levels = [...new Set(alive.map(({ total }) => total))]
    .filter(Boolean)
    .sort((one, other) => one - other)
  const top = levels.at(-1) ?? 0
  let below = 0
  return levels.map((level) => {
    const reached = level === top ? Number.POSITIVE_INFINITY : level
    const amount = stakes.reduce((sum, { total }) => sum + Math.max(0, Math.min(total, reached) - below), 0)
    below = level
    return { amount, seats: alive.filter(({ total }) => total >= level).map(({ seat }) => seat) }
  })
}

/** Odd chips go one by one to the first winners left of the button. */
export function sharePot(amount: number, winners: readonly number[]): Map<number, number> {
  const each = Math.floor(amount / winners.length)
  const odd = amount % winners.length
  return new Map(winners.map((seat, index) => [seat, each + (index < odd ? 1 : 0)]))
}
