/*
 * Turns the list of tables into one list of seats, newest first, with a button on each row to take
 * the player away. Every entry keeps its table beside the seat, because the caption, the check for
 * leaving and the removal need both.
 */
import { ActionIcon, Badge, ScrollArea } from '@mantine/core'
import { Users, UserX } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { CHIPS, counted } from '@/ui/text/format.ts'
import { isLeaving, useTables } from '../../queries.ts'
import { usePlayerRemoval } from '../../tables/use-player-removal.tsx'

/** The players of all tables, whoever sat down last first. */
export function SeatedPlayers() {
  const tables = useTables()
  const removeSeatedPlayer = usePlayerRemoval()
  // `flatMap` builds a new array, so sorting in place leaves the query's own data untouched.
  // Comparing b with a puts the later moment first; as text this works for timestamps in one
  // format, where 20:05 sorts after 20:01. While nothing is loaded the result stays undefined, not
  // an empty list.
  const seated = tables.data
    ?.flatMap((table) => table.seats.map((seat) => ({ table, seat })))
    .sort((a, b) => b.seat.joined_at.localeCompare(a.seat.joined_at))
  // QueryState gets the query's state with the seats in place of the tables, so the list it passes
  // on is one of seats.
  return (
    <Card title="Игроки за столами">
      <QueryState
        query={{ ...tables, data: seated }}
        waiting={<WaitingRows />}
        empty={
          <EmptyState icon={Users} title="Нет игроков за столами" text="Кто сядет за стол, появится здесь." />
        }
      >
        {(list) => (
          <ScrollArea.Autosize mah="min(34rem, 60dvh)" mx="-md">
            <RowList rows={list}>
              {({ table, seat }) => (
                <Row
                  key={seat.id}
                  title={seat.player.name}
                  caption={
                    <FactLine
                      facts={[
                        table.name,
                        `Место ${seat.seat_number + 1}`,
                        counted(seat.stack ?? 0, CHIPS),
                        table.tournament?.name,
                      ]}
                    />
                  }
                  figure={<SeatStatus status={seat.status} isLeaving={isLeaving(table, seat.player_id)} />}
                  actions={
                    <ActionIcon
                      aria-label={`Удалить со стола: ${seat.player.name}`}
                      title="Удалить со стола"
                      onClick={() => removeSeatedPlayer(table, seat)}
                    >
                      <UserX size={18} />
                    </ActionIcon>
                  }
                />
              )}
            </RowList>
          </ScrollArea.Autosize>
        )}
      </QueryState>
    </Card>
  )
}

/**
 * A pending departure outranks the status, so a player who is still active but leaves after the
 * hand gets the warning. Of the rest, any status other than 'active' reads "Sit Out".
 */
function SeatStatus({ status, isLeaving }: { status: string; isLeaving: boolean }) {
  if (isLeaving) return <Badge color="warning">Уйдёт после раздачи</Badge>
  const isActive = status === 'active'
  return <Badge color={isActive ? 'live' : 'gray'}>{isActive ? 'Активен' : 'Sit Out'}</Badge>
}
