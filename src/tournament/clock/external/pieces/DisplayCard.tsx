/*
 * Gives the columns their two building blocks: a titled card, and a large figure whose size and
 * tone reach the stylesheet as data attributes.
 */
import type { ReactNode } from 'react'
import { FittedFigure } from '../../display/FittedFigure.tsx'
import classes from './DisplayCard.module.css'

interface DisplayCardProps {
  title: string
  /** Stands at the far end of the title. */
  aside?: ReactNode
  children: ReactNode
}

/**
 * A falsy aside, such as the false that StackColumn passes without a big blind, draws no wrapper.
 */
export const DisplayCard = ({ title, aside, children }: DisplayCardProps) => (
  <section className={classes.card}>
    <h2 className={classes.title}>
      {title}
      {aside && <span className={classes.aside}>{aside}</span>}
    </h2>
    {children}
  </section>
)

interface FigureProps {
  size: 'main' | 'second'
  tone?: 'gold' | 'live'
  /**
   * Given by callers whose children are more than a plain string; the others leave it out.
   */
  length?: number
  children: ReactNode
}

export const Figure = ({ size, tone, length, children }: FigureProps) => (
  <p className={classes.figure} data-size={size} data-tone={tone}>
    <FittedFigure length={length}>{children}</FittedFigure>
  </p>
)
