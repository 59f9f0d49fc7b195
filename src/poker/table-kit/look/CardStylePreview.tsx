/*
 * Shows a card style as four tiny cards, taking inks and sizes from a table and handing the sizes
 * to the stylesheet as custom properties.
 */
import type { CardStyleId } from '../themes.ts'
import classes from './Look.module.css'

interface Print {
  /** Of hearts, diamonds, clubs and spades. */
  inks: readonly [string, string, string, string]
  /** In pixels of a card that is 24 wide. */
  rank: number
  suit: number
}

/**
 * Without the const assertion this would be a plain string array, which does not fit the four-part
 * tuple of inks.
 */
const TWO_INKS = ['#ef4444', '#ef4444', '#1f2937', '#1f2937'] as const

const PRINTS: Record<CardStyleId, Print> = {
  classic: { inks: TWO_INKS, rank: 10, suit: 8 },
  modern: { inks: ['#dc2626', '#dc2626', '#374151', '#374151'], rank: 9, suit: 7 },
  fourcolor: { inks: ['#ef4444', '#3b82f6', '#22c55e', '#1f2937'], rank: 10, suit: 8 },
  jumbo: { inks: TWO_INKS, rank: 12, suit: 10 },
}

/**
 * The order must match that of the inks, which are picked by index: the queen of clubs takes the
 * third, green in fourcolor.
 */
const CARDS = [
  ['A', '♥'],
  ['K', '♦'],
  ['Q', '♣'],
  ['J', '♠'],
] as const

/** Four small cards as this style prints them. */
export function CardStylePreview({ id }: { id: CardStyleId }) {
  const { inks, rank, suit } = PRINTS[id]
  return (
    <span
      className={classes.prints}
      style={{ '--rank': rank, '--suit': suit } as React.CSSProperties}
      aria-hidden
    >
      {CARDS.map(([name, mark], at) => (
        <span key={name} style={{ color: inks[at] }}>
          <b>{name}</b>
          <i>{mark}</i>
          <i>{mark}</i>
        </span>
      ))}
    </span>
  )
}
