/*
 * Draws a narrowed schedule as titled sections, one for each group that `groupByState` returns,
 * and leaves the look of the rows to the function passed as children. With nothing to draw, it
 * explains why and offers the change of filter that helps.
 */
import { Button, Stack } from '@mantine/core'
import { Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { groupByState, type ScheduleFilter } from './filters/filters.ts'
import type { ListedTournament } from './queries.ts'

interface TournamentGroupsProps {
  tournaments: readonly ListedTournament[]
  /** What they were narrowed to. */
  filter: ScheduleFilter
  onChange: (changes: Partial<ScheduleFilter>) => void
  /** Draws those of one group. */
  children: (tournaments: readonly ListedTournament[]) => ReactNode
}

/** What is being played, what takes entries, and what else is announced, one below the other. */
export function TournamentGroups({ tournaments, filter, onChange, children }: TournamentGroupsProps) {
  // The filter goes along because the reason for an empty list is read from it.
  if (!tournaments.length) return <NoTournaments filter={filter} onChange={onChange} />
  return groupByState(tournaments).map(({ title, rows, isLive }) => (
    <Stack key={title} component="section" gap="md">
      <SectionHeading
        title={
          <>
            {isLive && <LiveDot />} {title}
          </>
        }
      />
      {children(rows)}
    </Stack>
  ))
}

function NoTournaments({ filter, onChange }: Pick<TournamentGroupsProps, 'filter' | 'onChange'>) {
  const { isMine, format, clubId, sought } = filter
  // Checked before `isMine`, so with both a format and one's own chosen, the button clears
  // everything at once. An undefined `clubId` stays undefined while a chosen one becomes null:
  // undefined tells the filters to show no choice of club.
  if (format || clubId || sought)
    return (
      <EmptyState icon={Trophy} title="Нет турниров" text="По этим условиям ничего не нашлось">
        <Button onClick={() => onChange({ isMine: false, format: null, clubId: clubId && null, sought: '' })}>
          Сбросить фильтры
        </Button>
      </EmptyState>
    )
  if (isMine)
    return (
      <EmptyState
        icon={Trophy}
        title="Вы не записаны ни на один турнир"
        text="Запишитесь на турнир из списка"
      >
        <Button onClick={() => onChange({ isMine: false })}>Смотреть все турниры</Button>
      </EmptyState>
    )
  // No filter is set, so there is nothing to offer a button for.
  return <EmptyState icon={Trophy} title="Нет активных турниров" text="Следите за обновлениями" />
}
