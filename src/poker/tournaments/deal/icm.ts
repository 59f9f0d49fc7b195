import { sum } from '@/core/sum.ts'

const RUNS = 10_000

/** The same numbers each time: whoever looks twice sees the same shares. */
function sameDraws(): () => number {
  let state = 1
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

/**
 * What each stack is worth: the chips decide how likely somebody takes the next place, drawn to the end many times.
 */
export function calculateIcm(
  chips: readonly number[],
  payouts: readonly number[],
  runs = RUNS,
  chance = sameDraws(),
): number[] {
  const total = sum(chips)
  const won = chips.map(() => 0)
  if (!total) return won
  const places = Math.min(chips.length, payouts.length)
  for (let run = 0; run < runs; run++) {
    const left = chips.map((_, index) => index)
    let weight = total
    for (let place = 0; place < places; place++) {
      let drawn = chance() * weight
      const at = left.findIndex((index) => {
        drawn -= chips[index] ?? 0
        return drawn <= 0
      })
      const [taken = 0] = left.splice(Math.max(0, at), 1)
      won[taken] = (won[taken] ?? 0) + (payouts[place] ?? 0)
      weight -= chips[taken] ?? 0
    }
  }
  return won.map((amount) => amount / runs)
}

/** Whole diamonds that come to as much as the shares did; those who lose most by it get what is left over. */
export function roundShares(shares: readonly number[]): number[] {
  const whole = shares.map(Math.floor)
  const over = Math.round(sum(shares)) - sum(whole)
  const lost = (index: number) => (shares[index] ?? 0) - (whole[index] ?? 0)
  const luckiest = [...shares.keys()].sort((one, other) => lost(other) - lost(one)).slice(0, over)
  return whole.map((share, index) => share + Number(luckiest.includes(index)))
}

/** Near enough for a display, at once. */
export function estimateIcm(chips: readonly number[], payouts: readonly number[]): number[] {
  const total = sum(chips)
  const others = chips.length - 1
  const [first = 0, ...lower] = payouts.slice(0, chips.length)
  return chips.map((stack) => {
    const share = total && stack / total
    return share * first + (others ? ((1 - share) * share * sum(lower)) / others : 0)
  })
}

/** The pool shared by chips alone. */
export function calculateChipChop(chips: readonly number[], prizePool: number): number[] {
  const total = sum(chips)
  return roundShares(chips.map((stack) => (total ? (stack / total) * prizePool : 0)))
}
