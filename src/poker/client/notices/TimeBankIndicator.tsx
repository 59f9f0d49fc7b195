/*
 * Shows the seconds left in a time bank as a figure and a shrinking bar, and for a moment how much
 * was added. The gain is worked out by comparing the new prop with the value kept from an earlier
 * render.
 */
import { Clock } from 'lucide-react'
import { useEffect, useState } from 'react'
import { formatTimeBank, timeBankLevel } from '../state/time-bank.ts'
import classes from './Notices.module.css'

interface TimeBankIndicatorProps {
  /** Seconds. */
  timeBankRemaining: number
  timeBankInitial: number
  isTimeBankActive: boolean
}

const GAIN_MS = 2000

/** What somebody has saved up for long decisions. */
export function TimeBankIndicator(props: TimeBankIndicatorProps) {
  const { timeBankRemaining, timeBankInitial, isTimeBankActive } = props
  const [last, setLast] = useState(timeBankRemaining)
  const [gain, setGain] = useState(0)
  // Setting state while rendering ends here because `last` then equals the prop. From 20 to 30 the
  // gain is 10; from 30 to 29 it is 0, and a rise from 0 isn't announced.
  if (timeBankRemaining !== last) {
    setLast(timeBankRemaining)
    setGain(last > 0 ? Math.max(0, timeBankRemaining - last) : 0)
  }
  useEffect(() => {
    if (!gain) return
    const hide = setTimeout(setGain, GAIN_MS, 0)
    return () => clearTimeout(hide)
  }, [gain])

  // An empty bank gives 0 without dividing, so 0 / 0 can't put NaN into the transform.
  const share = timeBankRemaining && Math.min(1, timeBankRemaining / timeBankInitial)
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
      {gain > 0 && <span role="status">+{gain}с тайм-банка!</span>}
    </span>
  )
}
