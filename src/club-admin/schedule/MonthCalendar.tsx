import { ActionIcon, Collapse, UnstyledButton } from '@mantine/core'
import dayjs, { type Dayjs } from 'dayjs'
import { ChevronDown, ChevronLeft, ChevronRight } from 'lucide-react'
import { useId, useState } from 'react'
import { TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import { counted, TOURNAMENTS } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import classes from './MonthCalendar.module.css'
import { StatusDot } from './StatusDot.tsx'
import { type DatedTournament, monthOf, weekOf } from './schedule.ts'

const LEGEND = ['scheduled', 'registration', 'running', 'paused']
const MOST_DOTS = 3

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** Closed at first; the month stays while it is closed and opened again. */
export function MonthCalendar({ onDay }: { onDay: (day: Dayjs) => DatedTournament[] }) {
  const id = useId()
  const [isOpen, setIsOpen] = useState(false)
  const [month, setMonth] = useState(() => dayjs().startOf('month'))
  const { blanks, days } = monthOf(month)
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
          <header data-stepper>
            <ActionIcon aria-label="Предыдущий месяц" onClick={() => setMonth(month.subtract(1, 'month'))}>
              <ChevronLeft />
            </ActionIcon>
            <strong aria-live="polite">{capitalized(month.format('MMMM YYYY'))}</strong>
            <ActionIcon aria-label="Следующий месяц" onClick={() => setMonth(month.add(1, 'month'))}>
              <ChevronRight />
            </ActionIcon>
          </header>
          <ol>
            {weekOf(month).map((day) => (
              <li key={day.day()} className={classes.weekday} aria-hidden>
                {capitalized(day.format('dd'))}
              </li>
            ))}
            {days.map((day, index) => (
              <Day
                key={day.date()}
                day={day}
                column={index ? undefined : blanks + 1}
                tournaments={onDay(day)}
              />
            ))}
          </ol>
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

interface DayProps {
  day: Dayjs
  /** Where the first one stands; the others follow it. */
  column: number | undefined
  tournaments: DatedTournament[]
}

const Day = ({ day, column, tournaments }: DayProps) => (
  <li
    style={{ gridColumnStart: column }}
    aria-current={day.isSame(dayjs(), 'day') ? 'date' : undefined}
    aria-label={
      tournaments.length
        ? `${day.format('D MMMM')}: ${counted(tournaments.length, TOURNAMENTS)}`
        : day.format('D MMMM')
    }
    title={tournaments.map(({ name }) => name).join('\n') || undefined}
    data-busy={tournaments.length > 0 || undefined}
  >
    {day.date()}
    <span>
      {tournaments.slice(0, MOST_DOTS).map(({ id, status }) => (
        <StatusDot key={id} status={status} />
      ))}
    </span>
  </li>
)
