import type { ReactNode } from 'react'
import classes from './Facts.module.css'

interface FactsProps {
  items: readonly (readonly [label: string, value: ReactNode])[]
}

/** Short facts to read, one a line; figures that are compared at a glance stand in `Figures`. */
export const Facts = ({ items }: FactsProps) => (
  <dl className={classes.facts}>
    {items.map(([label, value]) => (
      <div key={label}>
        <dt>{label}:</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)
