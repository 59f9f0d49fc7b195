import { Clock } from 'lucide-react'
import { useEffect, useState } from 'react'
import { formatTimeBank, timeBankLevel } from '../state/time-bank.ts'
import classes from './Notices.module.css'

interface TimeBankIndicatorProps {
  /** Seconds. */
  timeBankRemaining: number
  timeBankInitial: number
  /** What each level adds. */
  timeBankPerLevel: number
  isTimeBankActive: boolean
}

const GAIN_MS = 2000

/** What somebody has saved up for long decisions. */
export function TimeBankIndicator(props: TimeBankIndicatorProps) {
  const { timeBankRemaining, timeBankInitial, timeBankPerLevel, isTimeBankActive } = props
  const [last, setLast] = useState(timeBankRemaining)
  const [hasGained, setHasGained] = useState(false)
  if (timeBankRemaining !== last) {
    setLast(timeBankRemaining)
    setHasGained(last > 0 && timeBankRemaining > last)
  }
  useEffect(() => {
    if (!hasGained) return
    const hide = setTimeout(setHasGained, GAIN_MS, false)
    return () => clearTimeout(hide)
  }, [hasGained])

  const share = Math.min(1, Math.max(0, timeBankRemaining / timeBankInitial))
  return (
    <span
      className={classes.bank}
      data-level={timeBankLevel(timeBankRemaining, timeBankInitial)}
      data-active={isTimeBankActive || undefined}
    >
      <Clock size={14} aria-hidden />
      <b className="figures">{formatTimeBank(timeBankRemaining)}</b>
      <small>тайм-банк</small>
      <i style={{ transform: `scaleX(${share})` }} />
      {hasGained && <span role="status">+{timeBankPerLevel}с тайм-банка!</span>}
    </span>
  )
}
