/*
 * Remembers the last figure and its last change, so the arrow stays until the figure moves again.
 */
import { ArrowDown, ArrowUp, Minus } from 'lucide-react'
import { useState } from 'react'
import classes from './TrendIndicator.module.css'

/** Which way a figure went last. */
export function TrendIndicator({ currentValue }: { currentValue: number }) {
  const [{ value, change }, setLast] = useState({ value: currentValue, change: 0 })
  // Set while rendering, so React draws again at once with the new change: 5000 to 5200 gives 200
  // and an upward arrow. The condition ends the repetition.
  if (value !== currentValue) setLast({ value: currentValue, change: currentValue - value })
  if (change > 0) return <ArrowUp className={classes.up} size="1em" aria-label="растёт" />
  if (change < 0) return <ArrowDown className={classes.down} size="1em" aria-label="падает" />
  return <Minus className={classes.stable} size="1em" aria-hidden />
}
