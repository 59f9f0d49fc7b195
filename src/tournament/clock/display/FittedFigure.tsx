import type { CSSProperties, ReactNode } from 'react'
import classes from './FittedFigure.module.css'

interface FittedFigureProps {
  children: ReactNode
  /** In characters, for what is more than a plain text. */
  length?: number
}

/** A figure as large as its place allows: 50/100 and 100 000/200 000 both fill the same line. */
export const FittedFigure = ({ children, length = String(children).length }: FittedFigureProps) => (
  <span className={classes.place}>
    <span className={`display ${classes.figure}`} style={{ '--characters': length } as CSSProperties}>
      {children}
    </span>
  </span>
)
