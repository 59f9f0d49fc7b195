import { UnstyledButton } from '@mantine/core'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import classes from './PressArea.module.css'

export interface Pressable {
  /** The address that a press leads to. */
  to?: string
  /** The address belongs to another site, which the same host may serve: the page has to load anew. */
  isElsewhere?: boolean
  /** The address opens beside this page, of which it learns nothing. */
  isNewTab?: boolean
  onClick?: () => void
  /** What a press does here in place of following the address, which a new tab still opens. */
  onOpen?: () => void
  /** For one that is chosen among others. */
  isSelected?: boolean
}

/**
 * The title of a card or row that can be pressed as a whole: for keyboard and screen reader it is a plain link
 * or button, for the finger it is as large as the surface, whose style composes `around`. Without an address or
 * work it is only the title.
 */
export function PressArea({
  to,
  isElsewhere,
  isNewTab,
  onClick,
  onOpen,
  isSelected,
  children,
}: Pressable & { children: ReactNode }) {
  if (to) {
    return (
      <Link
        className={classes.area}
        to={to}
        reloadDocument={isElsewhere}
        {...(isNewTab && { target: '_blank', rel: 'noopener noreferrer' })}
        onClick={(event) => {
          onClick?.()
          if (!onOpen || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return
          event.preventDefault()
          onOpen()
        }}
      >
        {children}
      </Link>
    )
  }
  if (!onClick) return children
  return (
    <UnstyledButton className={classes.area} aria-pressed={isSelected} onClick={onClick}>
      {children}
    </UnstyledButton>
  )
}
