import { ActionIcon, UnstyledButton } from '@mantine/core'
import dayjs, { type Dayjs } from 'dayjs'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './MonthGrid.module.css'
import { monthOf, weekOf } from './month.ts'

export interface DayMarks {
  /** Read aloud after the date: «2 турнира». */
  about: string
  /** Shown while the mouse rests on the day. */
  hint?: string
  /** Below the number. */
  marks: ReactNode
}

interface MonthGridProps {
  month: Dayjs
  /** Turns the month; without it only its name is shown. */
  onTurn?: (month: Dayjs) => void
  /** What a day holds; nothing for an empty one. */
  marksOf: (day: Dayjs) => DayMarks | undefined
  selected?: Dayjs
  /** Days can be pressed; the chosen one a second time to give it up. */
  onSelect?: (day: Dayjs | undefined) => void
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** A month from Monday to Sunday, with marks on the days that hold something. */
export function MonthGrid({ month, onTurn, marksOf, selected, onSelect }: MonthGridProps) {
  const { blanks, days } = monthOf(month)
  return (
    <div className={classes.month}>
      <header data-stepper>
        {onTurn && (
          <ActionIcon aria-label="Предыдущий месяц" onClick={() => onTurn(month.subtract(1, 'month'))}>
            <ChevronLeft />
          </ActionIcon>
        )}
        <strong aria-live="polite">{capitalized(month.format('MMMM YYYY'))}</strong>
        {onTurn && (
          <ActionIcon aria-label="Следующий месяц" onClick={() => onTurn(month.add(1, 'month'))}>
            <ChevronRight />
          </ActionIcon>
        )}
      </header>
      <ol>
        {weekOf(month).map((day) => (
          <li key={day.day()} className={classes.weekday} aria-hidden>
            {capitalized(day.format('dd'))}
          </li>
        ))}
        {days.map((day, index) => {
          const isSelected = selected?.isSame(day, 'day') ?? false
          return (
            // The others follow the first one.
            <li key={day.date()} style={{ gridColumnStart: index ? undefined : blanks + 1 }}>
              <Day
                day={day}
                holds={marksOf(day)}
                isSelected={isSelected}
                onPress={onSelect && (() => onSelect(isSelected ? undefined : day))}
              />
            </li>
          )
        })}
      </ol>
    </div>
  )
}

interface DayProps {
  day: Dayjs
  holds: DayMarks | undefined
  isSelected: boolean
  onPress: (() => void) | undefined
}

function Day({ day, holds, isSelected, onPress }: DayProps) {
  const date = day.format('D MMMM')
  const shown = {
    className: classes.day,
    'aria-current': day.isSame(dayjs(), 'day') ? ('date' as const) : undefined,
    'aria-label': holds ? `${date}: ${holds.about}` : date,
    title: holds?.hint,
    'data-busy': holds ? true : undefined,
  }
  const content = (
    <>
      {day.date()}
      <span>{holds?.marks}</span>
    </>
  )
  if (!onPress)
    return (
      <div role="img" {...shown}>
        {content}
      </div>
    )
  return (
    <UnstyledButton {...shown} aria-pressed={isSelected} onClick={onPress}>
      {content}
    </UnstyledButton>
  )
}
