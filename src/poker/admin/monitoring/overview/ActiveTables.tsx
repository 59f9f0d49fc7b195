/*
 * Lists the tables with blinds, seats taken and status in a card that scrolls. `useTables`
 * supplies the rows, and QueryState chooses between waiting, empty and the list, so the inner
 * function deals with loaded rows alone.
 */
import { Group, ScrollArea } from '@mantine/core'
import { Spade } from 'lucide-react'
import { blindsText } from '@/tournament/clock/levels.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { countActive, useTables } from '../../queries.ts'
import { TableStatus } from '../../tables/TableStatus.tsx'

export function ActiveTables() {
  const tables = useTables()
  // The list grows with its rows up to 34rem or 60% of the screen height, whichever is smaller,
  // then scrolls. The dot marks tables with the status 'playing'; TableStatus gets the whole table
  // and shows its state at the other end. Four active seats of nine read "4/9 игроков". The
  // tournament's name is undefined for a table outside one, so FactLine has to cope with a gap
  // among its facts.
  return (
    <Card title="Активные столы">
      <QueryState
        query={tables}
        waiting={<WaitingRows />}
        empty={<EmptyState icon={Spade} title="Нет столов" text="Создайте первый на вкладке «Столы»." />}
      >
        {(list) => (
          <ScrollArea.Autosize mah="min(34rem, 60dvh)" mx="-md">
            <RowList rows={list}>
              {(table) => (
                <Row
                  key={table.id}
                  title={
                    <Group gap="sm" wrap="nowrap">
                      {table.status === 'playing' && <LiveDot />}
                      {table.name}
                    </Group>
                  }
                  caption={
                    <FactLine
                      facts={[
                        blindsText(table),
                        `${countActive(table.seats)}/${table.max_players} игроков`,
                        table.tournament?.name,
                      ]}
                    />
                  }
                  figure={<TableStatus table={table} />}
                />
              )}
            </RowList>
          </ScrollArea.Autosize>
        )}
      </QueryState>
    </Card>
  )
}
