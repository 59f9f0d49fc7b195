/*
 * Lists the open cash tables in the lobby and hands the chosen table's id to the caller. One query
 * brings the tables with their seats, and from those seats come both the head count and the mark
 * on the player's own table. The section takes no room once the list is known to be empty.
 */
import { Badge, Stack } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'

/**
 * The cut is made by the backend, after sorting by big blind and name.
 */
const MOST = 50

/**
 * The seats arrive nested in their table, with the player's id alone: enough to count them and to
 * find one's own. A row's type follows from this select string, so a field dropped here also
 * disappears from the rows below.
 */
const readCashTables = () =>
  unwrap(
    backendClient
      .from('poker_tables')
      .select(
        'id, name, small_blind, big_blind, min_buy_in, max_buy_in, max_players, seats:poker_table_players(player_id)',
      )
      .eq('table_type', 'cash')
      .is('closed_at', null)
      .order('big_blind')
      .order('name')
      .limit(MOST),
  )

interface CashTablesProps {
  playerId: string
  openTable: (tableId: string) => void
}

/** Tables where one plays for diamonds; the one where somebody sits comes first. */
export function CashTables({ playerId, openTable }: CashTablesProps) {
  // With each hand something changes at some table: how many sit there is read when the lobby is opened.
  const query = useLiveQuery({
    queryKey: ['cash tables'],
    queryFn: readCashTables,
    follows: [],
    staleTime: 0,
  })
  // Tests for loaded data first: while the query waits or has failed, data is missing and
  // QueryState below has to show that instead.
  if (query.data && !query.data.length) return null
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Кэш-столы" />
      <QueryState query={query} waiting={<WaitingRows count={3} />} failed="Не удалось загрузить кэш-столы">
        {(tables) => {
          // Also decides what the row shows at its end: the badge at one's own table, elsewhere
          // the taken places, such as 3/6. A visitor's empty id matches no seat.
          const isOwn = ({ seats }: (typeof tables)[number]) =>
            seats.some(({ player_id }) => player_id === playerId)
          // Two filters with opposite tests put each table in exactly one group and keep the
          // backend's order within both.
          return (
            <RowList rows={[...tables.filter(isOwn), ...tables.filter((table) => !isOwn(table))]}>
              {(table) => (
                <Row
                  key={table.id}
                  title={table.name}
                  caption={`Блайнды ${formatNumber(table.small_blind)}/${formatNumber(table.big_blind)} · вход ${formatNumber(table.min_buy_in)}–${formatNumber(table.max_buy_in)} 💎`}
                  figure={
                    isOwn(table) ? (
                      <Badge variant="filled" color="live">
                        Вы играете
                      </Badge>
                    ) : (
                      `${table.seats.length}/${table.max_players}`
                    )
                  }
                  onClick={() => openTable(table.id)}
                />
              )}
            </RowList>
          )
        }}
      </QueryState>
    </Stack>
  )
}
