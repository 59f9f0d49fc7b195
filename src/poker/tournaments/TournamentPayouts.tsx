import { Stack, Text } from '@mantine/core'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { findPrizes, formatPrize } from './prizes.ts'
import type { OnlineTournament } from './queries.ts'

interface TournamentPayoutsProps {
  tournament: OnlineTournament
  entrants: number
  /** The name of the player who has taken a place. */
  winnerOf?: (place: number) => string | undefined
}

/** What each place of an online tournament brings. */
export function TournamentPayouts({ tournament, entrants, winnerOf }: TournamentPayoutsProps) {
  const prizes = findPrizes(tournament, entrants)
  if (!prizes.length) return <EmptyState title="Призов в этом турнире нет" />
  return (
    <Stack gap="sm">
      {tournament.status === 'registration' && (
        <Text size="sm" c="dimmed">
          Предварительная структура (может измениться при изменении числа участников)
        </Text>
      )}
      <RowList rows={prizes}>
        {({ position, percentage, ...won }) => (
          <Row
            key={position}
            leading={<PlaceBadge place={position} />}
            title={`Место ${position}`}
            caption={[percentage > 0 && `${percentage}%`, winnerOf?.(position)].filter(Boolean).join(' · ')}
            figure={formatPrize(won)}
          />
        )}
      </RowList>
    </Stack>
  )
}
