/*
 * Draws a card for each table, with its players as buttons that hand their id to onMove. The
 * buttons come from the entries, matched by table_id, while the badge counts the seats in the
 * table row, so the two can differ until both are up to date.
 */
import { Badge, Button, Group } from '@mantine/core'
import { Hand } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { sortRows } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { OnlineEntry } from '../../tournaments/queries.ts'
import type { ConsoleTableRow } from '../queries.ts'

interface TournamentTablesProps {
  tables: ConsoleTableRow[]
  /**
   * The players of all tables together; each card picks out its own.
   */
  playing: OnlineEntry[]
  onMove: (playerId: string) => void
}

/**
 * Serves sortRows alone, which finds the name to sort by through the id. The heading is not shown
 * on the cards.
 */
const COLUMNS = [{ id: 'name', heading: 'Стол', value: ({ name }: ConsoleTableRow) => name }]

/**
 * Orders the buttons by seat, with a missing seat counted as 0. It sorts the new array that filter
 * returns, so the order by stack in playing is kept.
 */
const bySeat = (one: OnlineEntry, other: OnlineEntry) => (one.seat_number ?? 0) - (other.seat_number ?? 0)

/** Who sits where. A press on somebody moves him. */
export const TournamentTables = ({ tables, playing, onMove }: TournamentTablesProps) => (
  <CardGrid items={sortRows(tables, COLUMNS, { by: 'name' })}>
    {({ id, name, seats, max_players, current_hand_id }) => (
      <Card
        title={name}
        actions={
          <>
            {current_hand_id && (
              <Hand size={18} color="var(--live)" role="img" aria-label="Идёт раздача">
                <title>Идёт раздача</title>
              </Hand>
            )}
            <Badge color="gray">
              {seats.length}/{max_players}
            </Badge>
          </>
        }
      >
        <Group gap="sm">
          {playing
            .filter(({ table_id }) => table_id === id)
            .sort(bySeat)
            .map(({ player_id, player, chips }) => (
              <Button key={player_id} variant="default" size="sm" onClick={() => onMove(player_id)}>
                {player.name} ({formatNumber(chips)})
              </Button>
            ))}
        </Group>
      </Card>
    )}
  </CardGrid>
)
