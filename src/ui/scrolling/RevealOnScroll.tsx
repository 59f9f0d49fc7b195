import type { CSSProperties, ReactNode } from 'react'
import classes from './RevealOnScroll.module.css'
import { useSeen } from './use-seen.ts'

interface RevealOnScrollProps {
  children: ReactNode
  className?: string
  /** Seconds to wait before it appears. */
  delay?: number
  /** Where it moves to. */
  direction?: 'up' | 'down' | 'left' | 'right'
}

/** Fades in with a short slide the first time that it is scrolled to. */
export function RevealOnScroll({
  children,
  className = '',
  delay = 0,
  direction = 'up',
}: RevealOnScrollProps) {
  const { ref, isSeen } = useSeen<HTMLDivElement>('-50px')
  return (
    <div
      ref={ref}
      className={`${classes.reveal} ${className}`}
      data-seen={isSeen || undefined}
      data-direction={direction}
      style={{ '--delay': `${delay}s` } as CSSProperties}
    >
      {children}
    </div>
  )
}
