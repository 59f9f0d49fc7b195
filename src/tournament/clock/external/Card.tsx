import type { CSSProperties, ReactNode } from 'react'
import classes from './Card.module.css'

interface CardProps {
  title: string
  /** Stands at the far end of the title. */
  aside?: ReactNode
  children: ReactNode
}

export const Card = ({ title, aside, children }: CardProps) => (
  <section className={classes.card}>
    <h2 className={classes.title}>
      {title}
      {aside && <span className={classes.aside}>{aside}</span>}
    </h2>
    {children}
  </section>
)

interface FigureProps {
  /** Shrinks the figure so that so many characters fit. */
  length: number
  size: 'main' | 'second'
  tone?: 'gold' | 'live'
  children: ReactNode
}

/** A figure as large as its card allows. */
export const Figure = ({ length, size, tone, children }: FigureProps) => (
  <p
    className={`display ${classes.figure}`}
    data-size={size}
    data-tone={tone}
    style={{ '--length': length } as CSSProperties}
  >
    {children}
  </p>
)
