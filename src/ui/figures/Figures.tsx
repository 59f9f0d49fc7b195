import type { ReactNode } from 'react'
import { useScreen } from '../theme/use-screen.ts'
import classes from './Figures.module.css'

interface FiguresProps {
  /** A note says in a quiet line what the figure leaves open. */
  items: readonly (readonly [label: string, value: ReactNode, note?: ReactNode])[]
  /** Smaller and without tiles, where a card tells more than its figures. */
  isPlain?: boolean
  /** Above a list: on a phone they are as low as plain ones, so that the list begins in sight. */
  isAboveList?: boolean
  /** The first one is what the others explain, and larger. */
  hasTotal?: boolean
}

/** A row of large figures, each with what it counts. */
export function Figures({ items, isPlain, isAboveList, hasTotal }: FiguresProps) {
  const isPhone = useScreen('phone')
  return (
    <dl
      className={classes.figures}
      data-plain={isPlain || (isAboveList && isPhone) || undefined}
      data-total={hasTotal}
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
}
