import { ActionIcon, UnstyledButton } from '@mantine/core'
import type { Dayjs } from 'dayjs'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './MonthGrid.module.css'
import { buildMonthGrid, type MonthCell, monthOf, toDateKey, weekOf } from './month.ts'

interface DayMarks {
  /** Read aloud after the date: «2 турнира». */
  about: string
  /** Shown while the mouse rests on the day. */
  hint?: string
  /** Below the number. */
  marks: ReactNode
}

interface MonthGridProps {
  month: Dayjs
  /** When the reader's day began. */
  today: number
  /** Turns to another month. */
  onTurn: (month: Dayjs) => void
  /** What a day holds; nothing for an empty one. */
  marksOf: (day: Dayjs) => DayMarks | undefined
  selected?: Dayjs
  /** Days can be pressed; the chosen one a second time to give it up. */
  onSelect?: (day: Dayjs | undefined) => void
  /** The page is all calendar: whole weeks of roomy days, of which those that hold something can be pressed. */
  isLarge?: boolean
  /** In other words than the usual Russian ones; the week begins on Monday. */
  names?: { months: readonly string[]; weekdays: readonly string[] }
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** A month from Monday to Sunday, with marks on the days that hold something. */
export function MonthGrid(props: MonthGridProps) {
  const { month, today, onTurn, marksOf, selected, onSelect, isLarge, names } = props
  const { blanks, days } = monthOf(month)
  const cells = isLarge
    ? buildMonthGrid(month.year(), month.month())
    : days.map((date) => ({ date, isCurrentMonth: true }))
  const title = names ? `${names.months[month.month()]} ${month.year()}` : month.format('MMMM YYYY')
  return (
    <div className={classes.month} data-large={isLarge || undefined}>
      <header data-stepper>
        <ActionIcon aria-label="Предыдущий месяц" onClick={() => onTurn(month.subtract(1, 'month'))}>
          <ChevronLeft />
        </ActionIcon>
        <strong aria-live="polite">{capitalized(title)}</strong>
        <ActionIcon aria-label="Следующий месяц" onClick={() => onTurn(month.add(1, 'month'))}>
          <ChevronRight />
        </ActionIcon>
      </header>
      <ol>
        {weekOf(month).map((day, index) => (
          <li key={day.day()} className={classes.weekday} aria-hidden>
            {names?.weekdays[index] ?? capitalized(day.format('dd'))}
          </li>
        ))}
        {cells.map((cell, index) => {
          const { date } = cell
          const holds = marksOf(date)
          const isSelected = selected?.isSame(date, 'day') ?? false
          return (
            // The others follow the first one.
            <li key={toDateKey(date)} style={{ gridColumnStart: index || isLarge ? undefined : blanks + 1 }}>
              <Day
                cell={cell}
                isToday={date.isSame(today, 'day')}
                holds={holds}
                isSelected={isSelected}
                onPress={
                  onSelect && (holds || !isLarge) ? () => onSelect(isSelected ? undefined : date) : undefined
                }
              />
            </li>
          )
        })}
      </ol>
    </div>
  )
}

interface DayProps {
  cell: MonthCell
  isToday: boolean
  holds: DayMarks | undefined
  isSelected: boolean
  onPress: (() => void) | undefined
}

function Day({ cell: { date, isCurrentMonth }, isToday, holds, isSelected, onPress }: DayProps) {
  const name = date.format('D MMMM')
  const shown = {
    className: classes.day,
    'aria-current': isToday ? ('date' as const) : undefined,
    'aria-label': holds ? `${name}: ${holds.about}` : name,
    title: holds?.hint,
    'data-busy': holds ? true : undefined,
    'data-beside': isCurrentMonth ? undefined : true,
  }
  const content = (
    <>
      <b>{date.date()}</b>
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
