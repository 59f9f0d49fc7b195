import type { ReactNode } from 'react'
import classes from './Notices.module.css'

/** Stands where the buttons are while somebody can't play, with what he can do about it. */
export const Message = ({ text, children }: { text: string; children: ReactNode }) => (
  <div className={classes.away}>
    <p>{text}</p>
    {children}
  </div>
)
