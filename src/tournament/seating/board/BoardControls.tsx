import { Button, SegmentedControl } from '@mantine/core'
import { Armchair } from 'lucide-react'
import { counted } from '@/ui/format.ts'
import { EmptyState } from '@/ui/States.tsx'
import classes from './BoardControls.module.css'
import type { BoardDeed, BoardTexts } from './board-texts.ts'
import type { Board } from './use-seating-board.ts'

interface BoardControlsProps {
  board: Board
  texts: BoardTexts
  /** Seats per table to choose from before the first seating. */
  tableSizes: number[]
}

const PLAYERS = ['игрок', 'игрока', 'игроков'] as const

/** What the tables need most right now. A table that should be broken says so itself. */
function adviseDeed({ unseated, isFinalReady, tables, breaks, difference }: Board): BoardDeed | undefined {
  if (unseated.length) return 'seatLate'
  if (isFinalReady && tables.length > 1) return 'finalTable'
  const hasSurplus = Object.values(breaks).some((info) => info.shouldHighlight)
  return difference > 1 && !hasSurplus ? 'balance' : undefined
}

/** The buttons for the whole seating; the one that is needed most stands out. */
export function BoardControls({ board, texts, tableSizes }: BoardControlsProps) {
  const { playing, unseated, playersPerTable } = board
  if (!playing.length)
    return (
      <EmptyState
        icon={Armchair}
        title="Нет активных игроков для рассадки"
        text="Подтвердите тех, кто пришёл на турнир"
      />
    )
  if (!board.isSeated)
    return (
      <div className={classes.start}>
        {tableSizes.length > 0 && (
          <div className={classes.size}>
            <span id="table-size">Игроков за столом:</span>
            <SegmentedControl
              aria-labelledby="table-size"
              size="md"
              data={tableSizes.map((size) => ({ value: String(size), label: `${size} игроков` }))}
              value={String(playersPerTable)}
              onChange={(size) => board.chooseTableSize(Number(size))}
            />
          </div>
        )}
        <Button size="lg" leftSection={<Armchair size={20} aria-hidden />} onClick={board.seatAll}>
          НАЧАТЬ РАССАДКУ
        </Button>
      </div>
    )

  const isOffered: Partial<Record<BoardDeed, boolean>> = { finalTable: board.isFinalReady }
  const isOff: Partial<Record<BoardDeed, boolean>> = { openTable: !board.canOpenTable }
  const advised = adviseDeed(board)
  return (
    <div className={classes.deeds}>
      {texts.deeds
        .filter(([deed]) => isOffered[deed] !== false)
        .map(([deed, label, title]) => (
          <Button
            key={deed}
            variant={deed === advised ? 'filled' : 'default'}
            disabled={isOff[deed]}
            title={isOff[deed] ? 'Нужно больше игроков для открытия нового стола' : title}
            onClick={board.deeds[deed]}
          >
            {label}
            {deed === 'seatLate' && unseated.length > 0 && ` (${unseated.length})`}
          </Button>
        ))}
      {advised === 'finalTable' && <p>Финальный стол готов. Осталось {counted(playing.length, PLAYERS)}</p>}
    </div>
  )
}
