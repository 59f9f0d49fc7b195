import { Award, Crown, Medal } from 'lucide-react'
import classes from './PlaceBadge.module.css'

const MARKS = [Crown, Medal, Award]

/** A finishing place; the first three carry a mark. */
export function PlaceBadge({ place }: { place: number | null }) {
  const Mark = place ? MARKS[place - 1] : undefined
  return (
    <span className={classes.place} data-place={Mark && place}>
      {Mark && <Mark size={14} aria-hidden />}
      {place ?? '?'}
    </span>
  )
}
