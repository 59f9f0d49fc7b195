/*
 * Draws one day of the week strip: weekday, date and the first starts with their status dots. It
 * relies on the order of the tournaments it is given and doesn't sort them.
 */
import dayjs, { type Dayjs } from 'dayjs'
import { formatTime } from '@/ui/text/format.ts'
import classes from './ScheduleDayCell.module.css'
import { StatusDot } from './StatusDot.tsx'
import type { DatedTournament } from './schedule.ts'

const MOST_SHOWN = 2

/** A day of the week with the starts of its first tournaments. */
export function ScheduleDayCell({ day, tournaments }: { day: Dayjs; tournaments: DatedTournament[] }) {
  // Without a unit isSame compares exact moments, so day has to be a midnight too for today's cell
  // to be marked.
  const today = dayjs().startOf('day')
  // Five tournaments give «+3 ещё»; with one the number is -1 and the line is left out.
  const hidden = tournaments.length - MOST_SHOWN
  return (
    <li
      className={classes.day}
      aria-current={day.isSame(today) ? 'date' : undefined}
      data-past={day.isBefore(today) || undefined}
    >
      <small>{day.format('dd').toUpperCase()}</small>
      <strong className="display">{day.date()}</strong>
      {tournaments.length ? (
        tournaments.slice(0, MOST_SHOWN).map(({ id, name, status, start_time }) => (
          <span key={id} title={name}>
            <StatusDot status={status} /> {formatTime(start_time)}
          </span>
        ))
      ) : (
        <span>—</span>
      )}
      {hidden > 0 && <span>+{hidden} ещё</span>}
    </li>
  )
}
