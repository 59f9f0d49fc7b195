/** Totals that a bet or raise may come to, and the step in which they are chosen. */
export interface RaiseRange {
  minRaise: number
  maxRaise: number
  step: number
}

const SHARES = { '1/3': 1 / 3, '1/2': 1 / 2, '2/3': 2 / 3, POT: 1 }

const toStep = (amount: number, step: number) => Math.round(amount / step) * step

/** The nearest total in whole steps that is allowed: never below the smallest raise, nor above the stack. */
export const fitRaise = (amount: number, { minRaise, maxRaise, step }: RaiseRange) =>
  Math.max(minRaise, amount >= maxRaise ? maxRaise : Math.min(maxRaise, toStep(amount, step)))

/** Parts of the pot, some of which may not be allowed as they are. */
export const raisePresets = (pot: number, { step }: RaiseRange) =>
  Object.entries(SHARES).map(([label, share]) => ({ label, amount: toStep(pot * share, step) }))
