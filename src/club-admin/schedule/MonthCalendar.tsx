/*
 * Folds a month grid under a heading that works as its toggle. For each day the grid asks marksOf,
 * which takes that day's tournaments from onDay and turns them into dots, a count and a hint. The
 * shown month and the open state live here, and turning the grid's page changes just the month.
 */
import { Collapse, UnstyledButton } from '@mantine/core'
import dayjs, { type Dayjs } from 'dayjs'
import { ChevronDown } from 'lucide-react'
import { useId, useState } from 'react'
import { useToday } from '@/core/device/use-now.ts'
import { TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import { MonthGrid } from '@/ui/calendar/MonthGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './MonthCalendar.module.css'
import { StatusDot } from './StatusDot.tsx'
import type { DatedTournament } from './schedule.ts'

/**
 * The statuses that the footer explains. A dot in the grid may have another status, since marksFor
 * doesn't filter by it.
 */
const LEGEND = ['scheduled', 'registration', 'running', 'paused']
const MOST_DOTS = 3

/**
 * The dots stop at MOST_DOTS while the count and the hint cover the whole day: five tournaments
 * give three dots and five names, one to a line. A day without tournaments gives undefined, not
 * empty marks.
 */
const marksFor = (tournaments: DatedTournament[]) =>
  tournaments.length
    ? {
        about: counted(tournaments.length, TOURNAMENTS),
        hint: tournaments.map(({ name }) => name).join('\n'),
        marks: tournaments
          .slice(0, MOST_DOTS)
          .map(({ id, status }) => <StatusDot key={id} status={status} />),
      }
    : undefined

/** Closed at first; the month stays while it is closed and opened again. */
export function MonthCalendar({ onDay }: { onDay: (day: Dayjs) => DatedTournament[] }) {
  // Ties the button's aria-controls to the folded area.
  const id = useId()
  const [isOpen, setIsOpen] = useState(false)
  const [month, setMonth] = useState(() => dayjs().startOf('month'))
  return (
    <section>
      <SectionHeading
        title={
          <UnstyledButton
            className={classes.toggle}
            aria-expanded={isOpen}
            aria-controls={id}
            onClick={() => setIsOpen(!isOpen)}
          >
            Календарь <ChevronDown aria-hidden />
          </UnstyledButton>
        }
      />
      <Collapse id={id} expanded={isOpen}>
        <div className={classes.calendar}>
          <MonthGrid
            month={month}
            today={useToday()}
            onTurn={setMonth}
            marksOf={(day) => marksFor(onDay(day))}
          />
          <footer>
            {LEGEND.map((status) => (
              <span key={status}>
                <StatusDot status={status} /> {TOURNAMENT_STATUS_LABELS[status]}
              </span>
            ))}
          </footer>
        </div>
      </Collapse>
    </section>
  )
}
