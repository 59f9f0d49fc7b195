import type { ReactNode } from 'react'
import classes from './ChartRow.module.css'

/** A wide card with a narrow one beside it, or below it where there is no room. */
export const ChartRow = ({ children }: { children: ReactNode }) => (
  <div className={classes.row}>{children}</div>
)
