/*
 * Draws a tournament's seating as a heading with figures, first steps, controls, tables, those who
 * are out and the current plan. The settings choose the words and the rules, so the same layout
 * serves different boards, and useSeatingBoard combines them with the entries into the board
 * object that the children share. When that board is over, only the final standings are drawn.
 */
import { Badge } from '@mantine/core'
import type { Tables } from '@/core/backend/database.types.ts'
import { getEntryFigures } from '../entries/entry-lists.ts'
import type { Entry } from '../queries.ts'
import { getOccupiedTables, getStackInBigBlinds } from '../seats/seats.ts'
import classes from './Board.module.css'
import { BoardMenu, ControlPanel, FirstSteps } from './BoardControls.tsx'
import { BoardHeading } from './BoardHeading.tsx'
import { FinalStandings } from './FinalStandings.tsx'
import { FoldedEliminated } from './FoldedEliminated.tsx'
import { PlanPanel } from './PlanPanel.tsx'
import { PLATFORM_BOARD_SETTINGS } from './platform-board.ts'
import { TablesView } from './tables/TablesView.tsx'
import { type BoardSettings, type Ending, useSeatingBoard } from './use-seating-board.ts'

interface TableSeatingProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  /** Whose board it is; the platform's, if nothing else is said. */
  settings?: BoardSettings
  /**
   * Handed to useSeatingBoard as it comes, so undefined is a valid value there.
   */
  ending?: Ending
  /** Where players are entered, unless it is on the same screen. */
  onOpenPlayers?: () => void
}

/** Where everybody sits, from the first draw to the final table. */
export function TableSeating(props: TableSeatingProps) {
  // The default applies only when settings is undefined. The same settings must reach both the
  // hook and the texts drawn here, or the words would not match the board's behaviour.
  const { tournament, entries, settings = PLATFORM_BOARD_SETTINGS, ending, onOpenPlayers } = props
  const board = useSeatingBoard(tournament, entries, settings, ending)
  // The average is in chips; it is turned into big blinds only for the figure in the heading, with
  // the blind that the board holds.
  const { averageStack } = getEntryFigures(entries, tournament)
  // Stands below useSeatingBoard because a hook may not be skipped from one render to the next.
  if (board.isOver) return <FinalStandings panel={board} />
  return (
    <div className={classes.board}>
      <BoardHeading
        title={settings.texts.title}
        figures={[
          ['Активные', board.playing.length],
          ['Выбывшие', board.lists.eliminated.length],
          ['Столы', getOccupiedTables(board.tables).length],
          ['Ср. стек BB', getStackInBigBlinds(averageStack, board.bigBlind)],
        ]}
        badges={
          <Badge variant={board.isSeated ? 'light' : 'default'} color="live" size="lg">
            {board.isSeated ? 'АКТИВНА' : 'В ОЖИДАНИИ'}
          </Badge>
        }
      >
        <BoardMenu board={board} />
      </BoardHeading>
      <FirstSteps board={board} settings={settings} onOpenPlayers={onOpenPlayers} />
      <ControlPanel board={board} />
      <TablesView board={board} />
      <FoldedEliminated panel={board} title={settings.texts.eliminated} />
      <PlanPanel board={board} />
      {board.dialog}
    </div>
  )
}
