/*
 * Draws the top of a list: its title, a line of text under it unless that is empty, and then the
 * children.
 */
import type { ReactNode } from 'react'
import classes from './EntryPanel.module.css'

interface ListHeadingProps {
  title: string
  text?: string
  /** What is done to the whole list. */
  children?: ReactNode
}

export const ListHeading = ({ title, text, children }: ListHeadingProps) => (
  <header className={classes.heading}>
    <div>
      <h3>{title}</h3>
      {text && <p>{text}</p>}
    </div>
    {children}
  </header>
)
