import { Badge } from '@mantine/core'
import { Users } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { Choices } from '@/ui/Choices.tsx'
import { counted } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { openEntries } from '../../record/entry-windows.ts'
import { allowsReentry } from '../../record/formats.ts'
import { EntryList } from '../EntryList.tsx'
import { getStackExtremes } from '../entry-lists.ts'
import { sortByChips } from '../places.ts'
import type { Registration } from '../queries.ts'
import { RequestList } from '../RequestList.tsx'
import { getTableNumber } from '../seats.ts'
import classes from './Board.module.css'
import { BoardControls } from './BoardControls.tsx'
import { BoardHeading } from './BoardHeading.tsx'
import { TABLES } from './board-texts.ts'
import { CLUB_PANEL_SETTINGS, clubRowActions } from './club-panel.ts'
import { EliminatedPlayers } from './EliminatedPlayers.tsx'
import { Hall } from './Hall.tsx'
import { PlanPanel } from './PlanPanel.tsx'
import { type Board, useSeatingBoard } from './use-seating-board.ts'

interface SeatingPlayersPanelProps {
  tournament: Tables<'tournaments'>
  registrations: Registration[]
}

/** Seating and players of a club's tournament in one panel, under the clock. */
export function SeatingPlayersPanel({ tournament, registrations }: SeatingPlayersPanelProps) {
  const board = useSeatingBoard(tournament, registrations, CLUB_PANEL_SETTINGS)
  const { lists, tables, unseated, isSeated } = board
  const { leader, shortest } = getStackExtremes(registrations)
  const rowActions = useMemo(
    () => clubRowActions(openEntries(tournament, 'club'), !allowsReentry(tournament.tournament_format)),
    [tournament],
  )
  const stacks = useMemo(
    () => ({ bigBlind: board.bigBlind, leaderId: leader?.id, shortestId: shortest?.id }),
    [board.bigBlind, leader?.id, shortest?.id],
  )
  return (
    <section className={classes.board} aria-label={CLUB_PANEL_SETTINGS.texts.title}>
      <BoardHeading title={CLUB_PANEL_SETTINGS.texts.title}>
        <Badge variant="default" size="lg">
          {isSeated ? counted(tables.length, TABLES) : 'Рассадка не начата'}
        </Badge>
        {isSeated && unseated.length > 0 && (
          <Badge color="warning" variant="light" size="lg">
            {unseated.length} без места
          </Badge>
        )}
      </BoardHeading>
      <BoardControls board={board} texts={CLUB_PANEL_SETTINGS.texts} tableSizes={[]} />
      <RequestList
        title="Запросы"
        requests={lists.requesting}
        tournament={tournament}
        answersBothAtOnce
        act={board.act}
        confirmRequests={board.confirmRequests}
      />
      <Hall
        board={board}
        entries={registrations}
        rowActions={rowActions.playing}
        leaderId={leader?.player_id}
        opensViewer
      />
      {board.playing.length > 0 && (
        <ActivePlayers board={board} rowActions={rowActions.playing} stacks={stacks} />
      )}
      <EliminatedPlayers board={board} title="Выбывшие" rowActions={rowActions.eliminated} />
      <PlanPanel board={board} />
      {board.dialog}
    </section>
  )
}

type Rows = Pick<Parameters<typeof EntryList>[0], 'rowActions' | 'stacks'>

/** Everybody by stack, or one table by seat. */
function ActivePlayers({ board, ...rows }: Rows & { board: Board }) {
  const { playing, tables, playersPerTable } = board
  const [chosen, setChosen] = useState<number | null>(null)
  const table = tables.some((one) => one.table_number === chosen) ? chosen : null
  const shown = table
    ? playing
        .filter((entry) => entry.seat_number && getTableNumber(entry.seat_number, playersPerTable) === table)
        .sort((a, b) => (a.seat_number ?? 0) - (b.seat_number ?? 0))
    : sortByChips(playing)
  return (
    <section>
      <SectionHeading level={3} title="Активные игроки" caption={`${playing.length} чел.`}>
        {tables.length > 1 && (
          <Choices
            label="Стол"
            value={table}
            onChange={setChosen}
            options={[
              { value: null, label: 'Все' },
              ...tables.map(({ table_number, active_players }) => ({
                value: table_number,
                label: `С${table_number} (${active_players})`,
              })),
            ]}
          />
        )}
      </SectionHeading>
      <EntryList
        {...rows}
        entries={shown}
        playersPerTable={playersPerTable}
        act={board.act}
        setChips={board.actions.setChips}
        empty={<EmptyState icon={Users} title="Нет активных игроков" text="Подтвердите тех, кто пришёл" />}
      />
    </section>
  )
}
