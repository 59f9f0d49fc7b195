/*
 * Fills one day of the month grid with the first event names, a count of the others and a row of
 * colour dots. `colourOf` supplies the colour for both the names and the dots.
 */
import type { CSSProperties } from 'react'
import { ColourDots } from '@/ui/marks/ColourDots.tsx'
import { isColour } from '@/ui/theme/colour.ts'
import classes from './CalendarDayCell.module.css'
import type { CalendarEvent } from './queries.ts'

const NAMED = 2
/**
 * Counts different colours, not events.
 */
const MOST_DOTS = 4

interface CalendarDayCellProps {
  events: readonly CalendarEvent[]
  colourOf: (event: CalendarEvent) => string | null | undefined
}

/** What a day of the month holds: the first names where there is room for them, and whose days they are. */
export function CalendarDayCell({ events, colourOf }: CalendarDayCellProps) {
  // Five events give 3 and the label "+3 ещё"; one event gives -1, and no label is drawn.
  const more = events.length - NAMED
  // Each colour stands once, in order of first appearance, so three events of one club give one
  // dot.
  const colours = new Set(events.map(colourOf))
  return (
    <span className={classes.day}>
      {events.slice(0, NAMED).map((event) => {
        // Checked before it goes into the style; a value that fails leaves `--colour` unset.
        const colour = colourOf(event)
        return (
          <span
            key={event.id}
            className={classes.event}
            style={{ '--colour': isColour(colour) ? colour : undefined } as CSSProperties}
          >
            {event.name}
          </span>
        )
      })}
      <span className={classes.others}>
        {more > 0 && <small>+{more} ещё</small>}
        <ColourDots colours={[...colours].slice(0, MOST_DOTS)} />
      </span>
    </span>
  )
}
