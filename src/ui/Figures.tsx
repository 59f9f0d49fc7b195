import type { ReactNode } from 'react'
import classes from './Figures.module.css'

/** A row of large figures, each with what it counts. */
export const Figures = ({ items }: { items: readonly (readonly [label: string, value: ReactNode])[] }) => (
  <dl className={classes.figures}>
    {items.map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)
