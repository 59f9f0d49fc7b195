import type { ReactNode } from 'react'
import classes from './ActionBar.module.css'

/**
 * Buttons that concern the whole of a long page or dialog: they stay in reach at its lower edge, the main one last.
 * What stands before them says what they are about.
 */
export const ActionBar = ({ about, children }: { about?: ReactNode; children: ReactNode }) => (
  <footer className={classes.bar}>
    {about && <div className={classes.about}>{about}</div>}
    <div className={classes.actions}>{children}</div>
  </footer>
)
