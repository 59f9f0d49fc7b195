/*
 * Lists the prizes of a tournament by place and joins each with the entry that finished there. The
 * prizes are worked out from the tournament and the number of entries; names and the mark for the
 * player himself come from the entries.
 */
import { Badge, Progress, Stack, Text } from '@mantine/core'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { entrantName } from './play/entrant-name.ts'
import { findPrizes, formatPrize } from './prizes.ts'
import type { OnlineEntry, OnlineTournament } from './queries.ts'

interface TournamentPayoutsProps {
  tournament: OnlineTournament
  /**
   * Must be the full list, since its length goes into the prizes.
   */
  entries: OnlineEntry[]
  /** Whose place is marked. */
  playerId: string | null
}

/** What each place of an online tournament brings, and who has taken it. */
export function TournamentPayouts({ tournament, entries, playerId }: TournamentPayoutsProps) {
  // Worked out anew at each render, so the places can change as entries come in; the note shown
  // during registration says so.
  const prizes = findPrizes(tournament, entries.length)
  if (!prizes.length) return <EmptyState title="Призов в этом турнире нет" />
  return (
    <Stack gap="sm">
      {tournament.status === 'registration' && (
        <Text size="sm" c="dimmed">
          Предварительная структура (может измениться при изменении числа участников)
        </Text>
      )}
      <RowList rows={prizes}>
        {({ position, percentage, ...won }) => {
          // Undefined while nobody has finished in this place; the caption then shows the
          // percentage alone.
          const winner = entries.find(({ finish_position }) => finish_position === position)
          // For an open place the left side is undefined, which isn't strictly equal to null. So a
          // visitor without a playerId doesn't see open places marked as his.
          const isOwn = winner?.player_id === playerId
          return (
            <Row
              key={position}
              isSelected={isOwn}
              leading={<PlaceBadge place={position} />}
              title={
                <>
                  Место {position}{' '}
                  {isOwn && (
                    <Badge variant="filled" size="sm">
                      Вы
                    </Badge>
                  )}
                </>
              }
              caption={
                <>
                  {[percentage > 0 && `${percentage}%`, winner && entrantName(winner)]
                    .filter(Boolean)
                    .join(' · ')}
                  {percentage > 0 && (
                    <Progress value={percentage} size="xs" w="100%" color="gray" aria-hidden />
                  )}
                </>
              }
              figure={formatPrize(won)}
            />
          )
        }}
      </RowList>
    </Stack>
  )
}
