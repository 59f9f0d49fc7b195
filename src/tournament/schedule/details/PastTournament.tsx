/*
 * Loads a tournament by id and shows one of three endings: results, a cancellation, or a notice
 * that it isn't in the schedule. From the results a press on a player leads to his page; the two
 * notices offer a button that calls `onClose`.
 */
import { Button, Stack } from '@mantine/core'
import { CalendarX } from 'lucide-react'
import { useNavigate } from 'react-router'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDayOfYear } from '@/ui/text/format.ts'
import { isFinished } from '../../record/statuses.ts'
import { FinishedLines } from '../../results/public/FinishedLines.tsx'
import { usePastTournament } from '../queries.ts'

interface PastTournamentProps {
  id: string
  onClose: () => void
}

/** Where a link leads to a tournament that nobody can enter any more: how it ended, or that it isn't played. */
export function PastTournament({ id, onClose }: PastTournamentProps) {
  const navigate = useNavigate()
  const others = <Button onClick={onClose}>Смотреть другие</Button>
  return (
    <QueryState query={usePastTournament(id)} failed="Не удалось загрузить турнир">
      {(tournament) => {
        // The null check comes first because the query can succeed without finding a tournament.
        if (tournament && isFinished(tournament.status))
          return (
            <Stack>
              <SectionHeading
                title={tournament.name}
                caption={`Турнир завершён · ${formatDayOfYear(tournament.start_time)}`}
              />
              <FinishedLines
                tournament={tournament}
                onPlayerClick={(player) => navigate(`/player/${player}`)}
              />
            </Stack>
          )
        // A missing tournament makes the left side `undefined`, so it falls to the last notice, as
        // does a found one that is neither finished nor cancelled. The name is read just in the
        // cancelled branch, where the tournament must exist.
        return tournament?.status === 'cancelled' ? (
          <EmptyState icon={CalendarX} title="Турнир отменён" text={tournament.name}>
            {others}
          </EmptyState>
        ) : (
          <EmptyState icon={CalendarX} title="Турнира нет в расписании" text="Клуб снял его с публикации">
            {others}
          </EmptyState>
        )
      }}
    </QueryState>
  )
}
