import type { ReactNode } from 'react'
import classes from './Panel.module.css'

/** What is said for a moment lies over the head of the page, which doesn't move. */
export const PanelNotices = ({ children }: { children: ReactNode }) => (
  <div className={classes.notices}>{children}</div>
)
