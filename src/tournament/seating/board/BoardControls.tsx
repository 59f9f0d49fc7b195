import { Button, SegmentedControl } from '@mantine/core'
import { Armchair } from 'lucide-react'
import { counted, PLAYERS } from '@/ui/format.ts'
import { EmptyState } from '@/ui/States.tsx'
import classes from './BoardControls.module.css'
import type { BoardAction, BoardTexts } from './board-texts.ts'
import type { Board, BoardSettings } from './use-seating-board.ts'

interface BoardControlsProps {
  board: Board
  settings: BoardSettings
}

/** What is needed most right now: a action for all tables, or the number of the one to break. */
function advise(board: Board): BoardAction | number | undefined {
  const { plan, unseated, isFinalReady, tables, breaks, difference } = board
  if (plan && !plan.isStored) return undefined
  if (unseated.length) return 'seatLate'
  if (isFinalReady && tables.length > 1) return 'finalTable'
  const surplus = tables.find((table) => breaks[table.table_number]?.shouldHighlight)
  return surplus?.table_number ?? (difference > 1 ? 'balance' : undefined)
}

/** The buttons for the whole seating; the one that is needed most stands out. */
export function BoardControls({ board, settings }: BoardControlsProps) {
  if (!board.playing.length)
    return (
      <EmptyState
        icon={Armchair}
        title="Нет активных игроков для рассадки"
        text={board.lists.registered.length > 0 && 'Подтвердите тех, кто пришёл на турнир'}
      />
    )
  return (
    <>
      {!board.isDrawn && <FirstDraw board={board} tableSizes={settings.board.tableSizes} />}
      {board.isSeated && <SeatingActions board={board} texts={settings.texts} />}
    </>
  )
}

/** Offered until everybody has been drawn a seat, also when some were given one at registration. */
function FirstDraw({ board, tableSizes }: { board: Board; tableSizes: number[] }) {
  return (
    <div className={classes.start}>
      {tableSizes.length > 0 && (
        <div className={classes.size}>
          <span id="table-size">Игроков за столом:</span>
          <SegmentedControl
            aria-labelledby="table-size"
            size="md"
            data={tableSizes.map((size) => ({ value: String(size), label: `${size} игроков` }))}
            value={String(board.playersPerTable)}
            onChange={(size) => board.chooseTableSize(Number(size))}
          />
        </div>
      )}
      <Button size="lg" leftSection={<Armchair size={20} aria-hidden />} onClick={board.seatAll}>
        НАЧАТЬ РАССАДКУ
      </Button>
    </div>
  )
}

function SeatingActions({ board, texts }: { board: Board; texts: BoardTexts }) {
  const { playing, unseated } = board
  const isShown: Partial<Record<BoardAction, boolean>> = { finalTable: board.isFinalReady }
  const isOff: Partial<Record<BoardAction, boolean>> = { openNewTable: !board.canOpenTable }
  const advised = advise(board)
  return (
    <section aria-label="Панель управления" className={classes.actions}>
      {texts.actions
        .filter(([action]) => isShown[action] !== false)
        .map(([action, label, title]) => (
          <Button
            key={action}
            variant={action === advised ? 'filled' : 'default'}
            disabled={isOff[action]}
            title={isOff[action] ? 'Нужно больше игроков для открытия нового стола' : title}
            onClick={board.boardActions[action]}
          >
            {label}
            {action === 'seatLate' && unseated.length > 0 && ` (${unseated.length})`}
          </Button>
        ))}
      {typeof advised === 'number' && (
        <Button color="warning" onClick={() => board.breakTable(advised)}>
          Расформировать стол {advised}
        </Button>
      )}
      {advised === 'finalTable' && <p>Финальный стол готов. Осталось {counted(playing.length, PLAYERS)}</p>}
    </section>
  )
}
