import type { CSSProperties } from 'react'
import { isColour } from '../theme/colour.ts'
import classes from './ColourDots.module.css'

interface ColourDotsProps {
  /** As they were stored; the accent stands in for whatever is no colour. */
  colours: readonly (string | null | undefined)[]
}

/** Small marks that tell clubs apart by their colours. */
export const ColourDots = ({ colours }: ColourDotsProps) => (
  <span className={classes.dots} aria-hidden>
    {colours.map((colour, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two clubs may have one colour
      <i key={index} style={{ '--colour': isColour(colour) ? colour : undefined } as CSSProperties} />
    ))}
  </span>
)
