/*
 * Draws an empty place at percentages of the table's box, as a button when it can be taken and
 * otherwise as a bare mark hidden from screen readers.
 */
import { memo } from 'react'
import type { SeatPosition } from '../places.ts'
import classes from './FreeSeat.module.css'

interface FreeSeatProps {
  /**
   * Counts from zero: seat 0 is announced as place 1, while onTake still gets 0.
   */
  seatNumber: number
  position: SeatPosition
  /** Missing where it can't be taken. */
  onTake?: (seatNumber: number) => void
}

export const FreeSeat = memo(function FreeSeat({ seatNumber, position, onTake }: FreeSeatProps) {
  const style = { left: `${position.x}%`, top: `${position.y}%` }
  if (!onTake) return <span className={classes.seat} style={style} aria-hidden />
  return (
    <button
      type="button"
      className={classes.seat}
      style={style}
      aria-label={`Сесть на место ${seatNumber + 1}`}
      onClick={() => onTake(seatNumber)}
    >
      Сесть
    </button>
  )
})
