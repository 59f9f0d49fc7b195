/** The shades that a chip is drawn with. */
export const CHIP_COLORS = {
  white: ['#f8fafc', '#ffffff', '#e2e8f0', '#cbd5e1', '#94a3b8', '#e2e8f0', '#1e293b'],
  red: ['#ef4444', '#fca5a5', '#dc2626', '#b91c1c', '#ffffff', '#fecaca', '#ffffff'],
  green: ['#22c55e', '#86efac', '#16a34a', '#15803d', '#ffffff', '#bbf7d0', '#ffffff'],
  blue: ['#3b82f6', '#93c5fd', '#2563eb', '#1d4ed8', '#ffffff', '#bfdbfe', '#ffffff'],
  black: ['#1f2937', '#4b5563', '#111827', '#030712', '#9ca3af', '#6b7280', '#ffffff'],
  purple: ['#a855f7', '#d8b4fe', '#9333ea', '#7e22ce', '#ffffff', '#e9d5ff', '#ffffff'],
  gold: ['#f59e0b', '#fcd34d', '#d97706', '#b45309', '#ffffff', '#fef3c7', '#1c1917'],
  pink: ['#ec4899', '#f9a8d4', '#db2777', '#be185d', '#ffffff', '#fbcfe8', '#ffffff'],
} as const

export type ChipColour = keyof typeof CHIP_COLORS

const CHIP_DENOMINATIONS_BB = [1, 5, 10, 20, 50, 100] as const
const COLOURS_BY_VALUE = ['red', 'green', 'blue', 'black', 'purple', 'gold'] as const

/** How many big blinds the chip with this number is worth: each next one is dearer, up to the dearest. */
export const getChipDenomination = (index: number) => CHIP_DENOMINATIONS_BB[index] ?? 100

export function getChipColorByBB(bigBlinds: number): ChipColour {
  const value = CHIP_DENOMINATIONS_BB.findLastIndex((least) => bigBlinds >= least)
  return COLOURS_BY_VALUE[value] ?? 'white'
}

export interface Stack {
  colour: ChipColour
  count: number
}

const MOST_STACKS = 4

/** Stacks whose colours tell at a glance how much it is, the dearest first. */
export function pileOf(amount: number, bigBlind: number): Stack[] {
  const blinds = amount / (bigBlind > 0 ? bigBlind : 20)
  const stacks = COLOURS_BY_VALUE.map((colour, index) => ({ colour, least: getChipDenomination(index) }))
    .filter(({ least }) => blinds >= least)
    .reverse()
    .map(({ colour }, index) => ({
      colour,
      count: index === 0 && ['gold', 'purple', 'red'].includes(colour) ? 2 : 1,
    }))
  return stacks.length ? stacks.slice(0, MOST_STACKS) : [{ colour: 'red', count: 2 }]
}
