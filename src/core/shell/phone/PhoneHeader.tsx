import type { ReactNode } from 'react'
import classes from './PhoneHeader.module.css'

interface PhoneHeaderProps {
  picture: ReactNode
  title: ReactNode
  /** One quiet line below the title. */
  line?: ReactNode
  /** Buttons at the right. */
  children?: ReactNode
}

/** The top of an app on phones: whose it is, and what is always at hand. It stays in view. */
export const PhoneHeader = ({ picture, title, line, children }: PhoneHeaderProps) => (
  <header className={classes.header}>
    {picture}
    <div className={classes.names}>
      <strong>{title}</strong>
      {line && <small>{line}</small>}
    </div>
    <div className={classes.tools}>{children}</div>
  </header>
)
