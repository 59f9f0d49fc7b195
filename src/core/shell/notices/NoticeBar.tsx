import { Wifi, WifiOff } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './NoticeBar.module.css'

interface NoticeBarProps {
  isShown: boolean
  isOnline: boolean
  children: ReactNode
}

/** One line about the connection along the upper edge. A screen that knows more covers the general one with its own. */
export function NoticeBar({ isShown, isOnline, children }: NoticeBarProps) {
  const Icon = isOnline ? Wifi : WifiOff
  return (
    <div
      className={classes.bar}
      data-shown={isShown || undefined}
      data-online={isOnline || undefined}
      role="status"
    >
      <Icon size={16} aria-hidden />
      {children}
    </div>
  )
}
