import type { ReactNode } from 'react'
import classes from './BoardHeading.module.css'

interface BoardHeadingProps {
  title: string
  figures?: readonly (readonly [label: string, value: number])[]
  /** Badges beside the title, and at most one button. */
  children: ReactNode
}

/** One line above the tables, which need the room. */
export const BoardHeading = ({ title, figures = [], children }: BoardHeadingProps) => (
  <header className={classes.heading}>
    <h3>{title}</h3>
    {children}
    {figures.length > 0 && (
      <dl>
        {figures.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    )}
  </header>
)
