import type { ReactNode } from 'react'
import classes from './Figures.module.css'

interface FiguresProps {
  /** A note says in a quiet line what the figure leaves open. */
  items: readonly (readonly [label: string, value: ReactNode, note?: ReactNode])[]
  /** Smaller and without tiles, where a card tells more than its figures. */
  isPlain?: boolean
  /** On a phone what can be done comes first: they stand at the end of the column around them. */
  isLastOnPhone?: boolean
}

/** A row of large figures, each with what it counts. */
export const Figures = ({ items, isPlain, isLastOnPhone }: FiguresProps) => (
  <dl
    className={classes.figures}
    data-plain={isPlain || undefined}
    data-last-on-phone={isLastOnPhone || undefined}
  >
    {items.map(([label, value, note]) => (
      <div key={label}>
        {note && <dd className={classes.note}>{note}</dd>}
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)
