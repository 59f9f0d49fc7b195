import { Button, Menu, SegmentedControl, Text } from '@mantine/core'
import { Armchair } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './BoardControls.module.css'
import type { BoardAction } from './board-texts.ts'
import type { Board, BoardSettings } from './use-seating-board.ts'

interface BoardControlsProps {
  board: Board
  settings: BoardSettings
  /** Where players are entered, unless it is on the same screen. */
  onOpenPlayers?: () => void
}

/** What is needed most right now: an action for all tables, or the number of the one to break. */
function advise(board: Board): BoardAction | number | undefined {
  const { plan, unseated, isFinalReady, tables, breaks, difference } = board
  if (plan && !plan.isStored) return undefined
  if (unseated.length) return 'seatLate'
  if (isFinalReady && tables.length > 1) return 'finalTable'
  const surplus = tables.find((table) => breaks[table.table_number]?.shouldHighlight)
  return surplus?.table_number ?? (difference > 1 ? 'balance' : undefined)
}

/** What has to be done before anybody sits. */
export function BoardControls({ board, settings, onOpenPlayers }: BoardControlsProps) {
  if (!board.playing.length)
    return (
      <EmptyState
        icon={Armchair}
        title="Нет активных игроков для рассадки"
        text={
          board.lists.registered.length
            ? 'Подтвердите тех, кто пришёл на турнир'
            : 'Сначала запишите тех, кто будет играть'
        }
      >
        {onOpenPlayers && (
          <Button variant="default" onClick={onOpenPlayers}>
            К игрокам
          </Button>
        )}
      </EmptyState>
    )
  return board.isDrawn ? null : <FirstDraw board={board} tableSizes={settings.board.tableSizes} />
}

/** Offered until everybody has been drawn a seat, also when some were given one as they were entered. */
function FirstDraw({ board, tableSizes }: { board: Board; tableSizes: number[] }) {
  return (
    <div className={classes.start}>
      {tableSizes.length > 0 && (
        <div className={classes.size}>
          <span id="table-size">Игроков за столом:</span>
          <SegmentedControl
            aria-labelledby="table-size"
            size="md"
            data={tableSizes.map((size) => ({
              value: String(size),
              label: (
                <>
                  {size} <span className={classes.unit}>игроков</span>
                </>
              ),
            }))}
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

/** On a phone it has no room in the heading, and stands at the lower edge of the screen. */
export function DueStep({ board }: { board: Board }) {
  const { playing, unseated, texts, ending } = board
  if (ending) {
    const [end, isEnding] = ending
    return (
      <div className={classes.due}>
        <Button loading={isEnding} onClick={end}>
          Завершить турнир
        </Button>
      </div>
    )
  }
  const advised = advise(board)
  if (advised === undefined) return null
  return (
    <div className={classes.due}>
      {typeof advised === 'number' ? (
        <Button color="warning" onClick={() => board.breakTable(advised)}>
          Расформировать стол {advised}
        </Button>
      ) : (
        <Button onClick={board.boardActions[advised]}>
          {texts.actions.find(([action]) => action === advised)?.[1]}
          {advised === 'seatLate' && ` (${unseated.length})`}
        </Button>
      )}
      {advised === 'finalTable' && <p>Финальный стол готов. Осталось {counted(playing.length, PLAYERS)}</p>}
    </div>
  )
}

/**
 * Everything that can be done to the whole seating, and the step that it needs right now. They share the heading's line:
 * tables that moved down after a knock-out would bring another player under the next tap.
 */
export function BoardSteps({ board }: { board: Board }) {
  const isPhone = useScreen('phone')
  return (
    <>
      <BoardMenu board={board} />
      {!isPhone && <DueStep board={board} />}
    </>
  )
}

function BoardMenu({ board }: { board: Board }) {
  const isShown: Partial<Record<BoardAction, boolean>> = { finalTable: board.isFinalReady }
  const isOff: Partial<Record<BoardAction, boolean>> = { openNewTable: !board.canOpenTable }
  return (
    <RowMenu name="рассадка">
      {board.texts.actions
        .filter(([action]) => isShown[action] !== false)
        .map(([action, label, about]) => {
          const note = isOff[action] ? 'Нужно больше игроков для открытия нового стола' : about
          return (
            <Menu.Item
              key={action}
              color={action === 'clear' ? 'danger' : undefined}
              disabled={isOff[action]}
              onClick={board.boardActions[action]}
            >
              {label}
              {note && (
                <Text size="sm" c="dimmed">
                  {note}
                </Text>
              )}
            </Menu.Item>
          )
        })}
    </RowMenu>
  )
}
