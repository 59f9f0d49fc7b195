import { useId } from 'react'
import classes from './RatingName.module.css'
import { RATINGS, type Rating } from './ratings.ts'

interface RatingNameProps {
  rating: Rating
  /** In the page's words, in place of its unit. */
  children?: string
}

/** What a figure is called. Whoever points at it or presses it reads what it counts. */
export function RatingName({ rating, children = RATINGS[rating].unit }: RatingNameProps) {
  const id = useId()
  const { about } = RATINGS[rating]
  return (
    <>
      <button type="button" className={classes.name} popoverTarget={id} title={about}>
        {children}
      </button>
      {/* A press on it closes it as well. */}
      <button
        type="button"
        id={id}
        popover="auto"
        popoverTarget={id}
        popoverTargetAction="hide"
        className={classes.about}
      >
        {about}
      </button>
    </>
  )
}
