import { formatNumber } from '@/ui/text/format.ts'

export type DisplayFormat = 'chips' | 'bb'

/** 12.5, or 125 from a hundred on; without a big blind the chips themselves. */
export function formatBigBlinds(amount: number, bigBlind: number): string {
  if (bigBlind <= 0) return formatNumber(amount)
  const blinds = amount / bigBlind
  return blinds >= 100 ? formatNumber(Math.round(blinds)) : blinds.toFixed(1)
}

/** 1.5K, where there is little room. */
export function formatCompactChips(amount: number): string {
  if (amount >= 1_000_000) return `${(amount / 1_000_000).toFixed(1)}M`
  return amount >= 1000 ? `${(amount / 1000).toFixed(1)}K` : formatNumber(amount)
}

/** Stacks and the pot. */
export const formatChips = (amount: number, bigBlind: number, format: DisplayFormat) =>
  format === 'bb' ? `${formatBigBlinds(amount, bigBlind)} BB` : formatNumber(amount)
