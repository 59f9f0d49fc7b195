import { useState } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './RollingNumber.module.css'

/** A figure that makes room for the next one: a larger one comes from above, a smaller one from below. */
export function RollingNumber({ value }: { value: number }) {
  const [{ shown, left }, setShown] = useState<{ shown: number; left?: number }>({ shown: value })
  if (shown !== value) setShown({ shown: value, left: shown })
  if (left === undefined) return <span>{formatNumber(shown)}</span>
  return (
    <span className={classes.roll} data-falls={shown < left || undefined}>
      <span key={`left ${left}`} className={classes.leaving} aria-hidden>
        {formatNumber(left)}
      </span>
      <span key={shown} className={classes.entering}>
        {formatNumber(shown)}
      </span>
    </span>
  )
}
