/** Chips that may be bought, one for a diamond. */
export interface Range {
  min: number
  max: number
}

export interface Preset {
  label: string
  amount: number
}

/**
 * A big blind of 0 is counted as 1, so that the label doesn't become a division by zero.
 */
const inBigBlinds = (amount: number, bigBlind: number) => Math.round(amount / Math.max(1, bigBlind))

export interface BuyInLimits {
  minBuyIn: number
  maxBuyIn: number
  playerBalance: number
  bigBlind: number
}

/**
 * The minimum isn't lowered to the balance, so max can lie below min: with 150 diamonds at a
 * minimum of 200 nothing can be bought.
 */
export const buyInRange = ({ minBuyIn, maxBuyIn, playerBalance }: BuyInLimits): Range => ({
  min: minBuyIn,
  max: Math.min(maxBuyIn, playerBalance),
})

/** What is proposed at a seat: twenty big blinds where the table allows them. */
export const usualBuyIn = ({ minBuyIn, maxBuyIn, bigBlind }: BuyInLimits) =>
  Math.min(maxBuyIn, Math.max(minBuyIn, 20 * bigBlind))

export function buyInPresets(limits: BuyInLimits): Preset[] {
  const { minBuyIn, maxBuyIn, playerBalance, bigBlind } = limits
  // For 200 to 2000 this is 1100, which at a big blind of 20 is labelled 55BB.
  const middle = Math.round((minBuyIn + maxBuyIn) / 2)
  return [
    { label: 'Мин', amount: minBuyIn },
    { label: `${inBigBlinds(middle, bigBlind)}BB`, amount: middle },
    { label: 'Макс', amount: buyInRange(limits).max },
  ].filter(({ amount }) => amount >= minBuyIn && amount <= playerBalance)
}

interface TopUpLimits {
  currentStack: number
  maxBuyIn: number
  playerBalance: number
  bigBlind: number
}

/**
 * A stack at or over maxBuyIn gives a max of 0, and with min at 1 or more that range is empty.
 */
export const topUpRange = ({ currentStack, maxBuyIn, playerBalance, bigBlind }: TopUpLimits): Range => ({
  min: Math.max(1, bigBlind),
  max: Math.max(0, Math.min(maxBuyIn - currentStack, playerBalance)),
})

/**
 * The range filters the largest amount too, so an empty range leaves no presets. Equal amounts
 * both stay: with a max of 1000 and a big blind of 20, 50BB and the maximum are the same.
 */
export const topUpPresets = (bigBlind: number, { min, max }: Range): Preset[] =>
  [
    ...[20, 50, 100].map((blinds) => ({ label: `${blinds}BB`, amount: blinds * bigBlind })),
    { label: 'Макс', amount: max },
  ].filter(({ amount }) => amount >= min && amount <= max)
