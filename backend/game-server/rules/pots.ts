/** What somebody has put in during a hand. */
interface Stake {
  seat: number
  total: number
  /** The part of it that nobody has to match: it lies in the first pot. */
  dead: number
  isFolded: boolean
}

export interface Pot {
  amount: number
  /** Who can win it. */
  seats: readonly number[]
}

/** What nobody has matched was never at stake: it goes back before the pots are counted. */
export function findUncalled(stakes: readonly Stake[]): { seat: number; amount: number } | null {
  let most: Stake | undefined
  let highest = 0
  let next = 0
  for (const stake of stakes) {
    const live = stake.total - stake.dead
    if (live > highest) {
      next = highest
      highest = live
      most = stake
    } else if (live > next) next = live
  }
  return most && !most.isFolded && highest > next ? { seat: most.seat, amount: highest - next } : null
}

/** One pot for each distinct total of those still in; what the others left lies in the pots that it reached. */
export function buildPots(stakes: readonly Stake[]): Pot[] {
  const alive = stakes.filter(({ isFolded }) => !isFolded)
  const levels = [...new Set(alive.map(({ total, dead }) => total - dead))]
    .sort((one, other) => one - other)
    // Nothing but dead money is left to somebody whose bet nobody has met.
    .filter((level, _, all) => level || all.length === 1)
  const top = levels.at(-1)
  let below = 0
  return levels.flatMap((level) => {
    const reached = level === top ? Number.POSITIVE_INFINITY : level
    let amount = 0
    for (const { total, dead } of stakes)
      amount += Math.max(0, Math.min(total - dead, reached) - below) + (below ? 0 : dead)
    below = level
    const seats = alive.filter(({ total, dead }) => total - dead >= level).map(({ seat }) => seat)
    return amount ? [{ amount, seats }] : []
  })
}

/** Odd chips go one by one to the first winners left of the button. */
export function sharePot(amount: number, winners: readonly number[]): Map<number, number> {
  const each = Math.floor(amount / winners.length)
  const odd = amount % winners.length
  return new Map(winners.map((seat, index) => [seat, each + (index < odd ? 1 : 0)]))
}
