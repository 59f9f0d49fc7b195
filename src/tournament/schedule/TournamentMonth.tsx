/*
 * Groups the tournaments by day and hands a month grid the marks for its dates. The month shown
 * and the day pressed come from `useMonthInAddress`, whose callbacks the grid uses to turn and
 * choose. Once a day is chosen, its tournaments are drawn below by the function passed as
 * children.
 */
import { Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { useToday } from '@/core/device/use-now.ts'
import { groupBy } from '@/core/group-by.ts'
import { MonthGrid } from '@/ui/calendar/MonthGrid.tsx'
import { toDateKey } from '@/ui/calendar/month.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { ColourDots } from '@/ui/marks/ColourDots.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, TOURNAMENTS } from '@/ui/text/format.ts'
import { dayOf } from './filters/filters.ts'
import { useMonthInAddress } from './month-in-address.ts'
import type { ListedTournament } from './queries.ts'

/**
 * Caps the dots only: a day with 5 tournaments shows 3 dots, while its count and hint cover all 5.
 */
const MOST_DOTS = 3

interface TournamentMonthProps {
  tournaments: readonly ListedTournament[]
  /** Draws those of the chosen day. */
  children: (tournaments: readonly ListedTournament[]) => ReactNode
}

/** A month with a dot for each tournament in its club's colour, and below it the day that was pressed. */
export default function TournamentMonth({ tournaments, children }: TournamentMonthProps) {
  const { month, day, ofDay, turn, choose } = useMonthInAddress()
  const today = useToday()
  // `dayOf` has to give keys in the form of `toDateKey`, since both lookups below use that.
  const byDay = groupBy(tournaments, dayOf)
  // Without a chosen day, or on one without tournaments, this is an empty list.
  const chosen = (day && byDay.get(toDateKey(day))) ?? []
  return (
    <Stack gap="lg">
      <MonthGrid
        today={today}
        month={month}
        onTurn={turn}
        selected={day}
        onSelect={choose}
        marksOf={(date) => {
          // A date without tournaments gets no marks, rather than a count of zero.
          const here = byDay.get(toDateKey(date))
          if (!here) return undefined
          return {
            about: counted(here.length, TOURNAMENTS),
            hint: `${counted(here.length, TOURNAMENTS)}: ${here.map(({ name }) => name).join(', ')}`,
            marks: <ColourDots colours={here.slice(0, MOST_DOTS).map(({ club }) => club?.primary_color)} />,
          }
        }}
      />
      {day && (
        <>
          <div ref={ofDay}>
            <SectionHeading title={`${day.format('D MMMM')} (${chosen.length})`} />
          </div>
          {chosen.length ? children(chosen) : <EmptyState title="Нет турниров в этот день" />}
        </>
      )}
    </Stack>
  )
}
