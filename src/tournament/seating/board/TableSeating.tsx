import { Badge } from '@mantine/core'
import { ArrowLeftRight, RotateCcw, UserX } from 'lucide-react'
import type { Tables } from '@/core/database.types.ts'
import { PLATFORM_BOARD } from '../boards.ts'
import { getEntryFigures } from '../entry-lists.ts'
import { MANAGEMENT_TEXTS } from '../entry-texts.ts'
import type { Registration } from '../queries.ts'
import type { PanelRowActions } from '../row-actions.ts'
import { getOccupiedTables, getStackInBigBlinds } from '../seats.ts'
import classes from './Board.module.css'
import { BoardControls } from './BoardControls.tsx'
import { BoardHeading } from './BoardHeading.tsx'
import { PLATFORM_BOARD_TEXTS } from './board-texts.ts'
import { EliminatedPlayers } from './EliminatedPlayers.tsx'
import { Hall } from './Hall.tsx'
import { PlanPanel } from './PlanPanel.tsx'
import { type BoardSettings, useSeatingBoard } from './use-seating-board.ts'

interface TableSeatingProps {
  tournament: Tables<'tournaments'>
  registrations: Registration[]
}

const SETTINGS: BoardSettings = {
  board: PLATFORM_BOARD,
  texts: PLATFORM_BOARD_TEXTS,
  entries: {
    texts: {
      ...MANAGEMENT_TEXTS,
      eliminate: { done: () => ['Игрок выбыл', 'Игрок исключен'], failed: 'Не удалось исключить игрока' },
      restore: {
        done: ({ to }) => [
          'Игрок восстановлен',
          to
            ? `Игрок посажен за стол ${to.table}, место ${to.seat}`
            : 'Игрок возвращен в активный список. Нет свободных мест - используйте авто-рассадку.',
        ],
        failed: 'Не удалось восстановить игрока',
      },
    },
  },
}

const ROW_ACTIONS: Omit<PanelRowActions, 'registered'> = {
  playing: [
    { action: 'move', label: 'Переместить', icon: ArrowLeftRight },
    { action: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' },
  ],
  eliminated: [{ action: 'restore', label: 'Восстановить', icon: RotateCcw, showsWhenOut: true }],
}

/** The platform's board: where everybody sits, from the first draw to the final table. */
export function TableSeating({ tournament, registrations }: TableSeatingProps) {
  const board = useSeatingBoard(tournament, registrations, SETTINGS)
  const { averageStack } = getEntryFigures(registrations, tournament)
  return (
    <div className={classes.board}>
      <BoardHeading
        title={PLATFORM_BOARD_TEXTS.title}
        figures={[
          ['Активные', board.playing.length],
          ['Выбывшие', board.lists.eliminated.length],
          ['Столы', getOccupiedTables(board.tables).length],
          ['Ср. стек BB', getStackInBigBlinds(averageStack, board.bigBlind)],
        ]}
      >
        <Badge variant={board.isSeated ? 'light' : 'default'} color="live" size="lg">
          {board.isSeated ? 'АКТИВНА' : 'В ОЖИДАНИИ'}
        </Badge>
      </BoardHeading>
      <BoardControls board={board} texts={PLATFORM_BOARD_TEXTS} tableSizes={PLATFORM_BOARD.tableSizes} />
      <Hall board={board} entries={registrations} rowActions={ROW_ACTIONS.playing} />
      <EliminatedPlayers board={board} title="Выбывшие игроки" rowActions={ROW_ACTIONS.eliminated} />
      <PlanPanel board={board} />
      {board.dialog}
    </div>
  )
}
