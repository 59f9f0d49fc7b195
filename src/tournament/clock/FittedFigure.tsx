import type { CSSProperties } from 'react'
import classes from './FittedFigure.module.css'

/** A figure as large as its place allows: 50/100 and 100 000/200 000 both fill the same line. */
export const FittedFigure = ({ children }: { children: string }) => (
  <span className={classes.place}>
    <span
      className={`display ${classes.figure}`}
      style={{ '--characters': children.length } as CSSProperties}
    >
      {children}
    </span>
  </span>
)
