import { UnstyledButton } from '@mantine/core'
import type { ReactNode } from 'react'
import classes from './ActionPanel.module.css'

interface PokerActionButtonProps {
  label: string
  subLabel?: string
  /** Beside the label, in place of a second line. */
  icon?: ReactNode
  variant: 'fold' | 'check' | 'call' | 'raise' | 'allin'
  onClick: () => void
  disabled?: boolean
  /** It says yes to the amount that has been chosen. */
  isActive?: boolean
  /** It was pressed, and the server hasn't answered yet. */
  isSent?: boolean
  /** Its share of the row. */
  flex?: number
}

export function PokerActionButton(props: PokerActionButtonProps) {
  const { label, subLabel, icon, variant, onClick, disabled, isActive, isSent, flex = 1 } = props
  return (
    <UnstyledButton
      className={classes.action}
      style={{ flexGrow: flex }}
      data-variant={variant}
      data-active={isActive || undefined}
      data-sent={isSent || undefined}
      // A keyboard finds it before it takes a press, and stays at the one that was pressed.
      aria-disabled={disabled}
      onClick={disabled ? undefined : onClick}
    >
      <span>
        {icon}
        {label}
      </span>
      {!icon && subLabel && <small>{subLabel}</small>}
    </UnstyledButton>
  )
}
