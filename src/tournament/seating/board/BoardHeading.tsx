import type { ReactNode } from 'react'
import classes from './BoardHeading.module.css'

interface BoardHeadingProps {
  title: string
  figures?: readonly (readonly [label: string, value: number])[]
  /** They stand beside the title, or below it where buttons need the room. */
  badges: ReactNode
  children: ReactNode
}

/** One line above the tables, which need the room. */
export const BoardHeading = ({ title, figures = [], badges, children }: BoardHeadingProps) => (
  <header className={classes.heading}>
    <div className={classes.title}>
      <h3>{title}</h3>
      {badges}
    </div>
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
