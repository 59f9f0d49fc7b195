/*
 * Shows the online tables as cards and offers to create, start, pause or delete them. The rows
 * come from useTables, which follows changes, so a card needs no state of its own after an action.
 * The create button only puts the dialog into the address; the dialog isn't drawn here. Tournament
 * tables appear in the list as well, but without any actions.
 */
import { Badge, Button, Stack } from '@mantine/core'
import { Pause, Play, Plus, Spade, Trash2 } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { blindsText } from '@/tournament/clock/levels.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { StillCardGrid } from '@/ui/surfaces/StillCardGrid.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { type ConsoleTableRow, countActive, useTables } from '../queries.ts'
import { useTableActions } from './actions.tsx'
import { TableStatus } from './TableStatus.tsx'

export default function TablesTab() {
  const tables = useTables()
  const dialog = useInAddress('dialog')
  // Drawn in one of two places: beside the heading when there are tables, or inside the empty
  // state when there are none, so that it's never there twice.
  const create = (
    <Button leftSection={<Plus size={18} aria-hidden />} onClick={() => dialog.open('table')}>
      Создать стол
    </Button>
  )
  return (
    <Stack gap="md">
      <SectionHeading title="Управление столами" caption="Создавайте и настраивайте покерные столы">
        {Boolean(tables.data?.length) && create}
      </SectionHeading>
      <QueryState
        query={tables}
        failed="Не удалось загрузить столы"
        waiting={<WaitingRows height="10rem" count={3} />}
        empty={
          <EmptyState icon={Spade} title="Нет созданных столов" text="Создайте первый, и игроки увидят его.">
            {create}
          </EmptyState>
        }
      >
        {(list) => <StillCardGrid items={list}>{(table) => <TableCard table={table} />}</StillCardGrid>}
      </QueryState>
    </Stack>
  )
}

/**
 * A feature that is off leaves false behind, which the filter drops. The rake is turned into a
 * number before it is compared, so a rake of 0 gives no badge and one of 5 reads 'Рейк 5%'.
 */
const featuresOf = (table: ConsoleTableRow) =>
  [
    table.auto_start_enabled && 'Авто-старт',
    table.straddle_enabled && 'Страддл',
    table.run_it_twice_enabled && 'Run It Twice',
    table.bomb_pot_enabled && 'Bomb Pot',
    table.chat_enabled && 'Чат',
    Number(table.rake_percent) > 0 && `Рейк ${table.rake_percent}%`,
  ].filter((feature) => feature !== false)

function TableCard({ table }: { table: ConsoleTableRow }) {
  const { setTableStatus, deletePokerTable } = useTableActions()
  const { name, tournament, status } = table
  // Only cash tables have a buy-in range and actions here. Once closed, they lose the actions too,
  // though the card stays until the hand is over.
  const isCash = table.table_type === 'cash'
  // Pausing stores 'waiting', the same status as before the start, so the menu offers to start a
  // waiting table and to pause one with any other status. The players counted are those with an
  // active seat, whereas EngineTables counts all seats taken.
  return (
    <Card
      title={name}
      caption={
        <FactLine
          facts={[
            tournament && `Турнир «${tournament.name}»`,
            `${blindsText(table)} блайнды`,
            isCash && `${formatNumber(table.min_buy_in)}-${formatNumber(table.max_buy_in)} buy-in`,
            `${countActive(table.seats)}/${table.max_players} игроков`,
          ]}
        />
      }
      actions={
        isCash &&
        !table.closed_at && (
          <RowActions
            of={name}
            actions={[
              status === 'waiting'
                ? { label: 'Запустить', icon: Play, run: () => setTableStatus(table, 'playing') }
                : { label: 'Поставить на паузу', icon: Pause, run: () => setTableStatus(table, 'waiting') },
              { label: 'Удалить', icon: Trash2, run: () => deletePokerTable(table) },
            ]}
          />
        )
      }
      footer={
        <>
          <TableStatus table={table} />
          {featuresOf(table).map((feature) => (
            <Badge key={feature} variant="default">
              {feature}
            </Badge>
          ))}
        </>
      }
    />
  )
}
