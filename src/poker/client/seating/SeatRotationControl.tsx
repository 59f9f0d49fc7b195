/*
 * Shows two arrow buttons around a view number counted from 1 and hands the next rotation to its
 * parent. It keeps no state of its own, so the picture turns only when the parent passes the new
 * currentRotation back.
 */
import { ActionIcon } from '@mantine/core'
import { Eye, RotateCcw, RotateCw } from 'lucide-react'
import classes from './Seating.module.css'

interface SeatRotationControlProps {
  /** From 0. It may have been chosen at a larger table. */
  currentRotation: number
  /**
   * Must be at least 1, since a remainder by 0 is NaN.
   */
  maxSeats: number
  onChange: (rotation: number) => void
}

/** Turns the table for somebody who has no seat at it. */
export function SeatRotationControl({ currentRotation, maxSeats, onChange }: SeatRotationControlProps) {
  // Adding maxSeats first keeps a step left from 0 out of the negatives: with 6 seats, (0 - 1 + 6)
  // % 6 is 5. The remainder also brings a rotation from a larger table into range: a step right
  // from 8 gives 15 % 6 = 3.
  const turn = (by: number) => onChange((currentRotation + by + maxSeats) % maxSeats)
  return (
    <div className={classes.rotation}>
      <ActionIcon
        variant="default"
        title="Повернуть влево"
        aria-label="Повернуть влево"
        data-stepper
        onClick={() => turn(-1)}
      >
        <RotateCcw size={18} aria-hidden />
      </ActionIcon>
      <span>
        <Eye size={16} aria-hidden /> Вид {(currentRotation % maxSeats) + 1}
      </span>
      <ActionIcon
        variant="default"
        title="Повернуть вправо"
        aria-label="Повернуть вправо"
        data-stepper
        onClick={() => turn(1)}
      >
        <RotateCw size={18} aria-hidden />
      </ActionIcon>
    </div>
  )
}
