/*
 * Draws the controls for the seating as a whole: the first draw, and after it a panel of buttons
 * or, on a phone, a menu. Panel and menu both ask findDueStep what matters most and hand that step
 * to StepButton, which turns it into a call on the board. They test the screen in opposite ways,
 * so at most one of them is drawn. Choices and data live in the board, and these components only
 * read it and call its functions.
 */
import { Button, Menu, SegmentedControl, Text } from '@mantine/core'
import { Armchair, Split } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { WaitingCount } from '@/ui/marks/WaitingCount.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { getOccupiedTables } from '../seats/seats.ts'
import classes from './BoardControls.module.css'
import type { BoardAction } from './board-texts.ts'
import type { Board, BoardSettings } from './use-seating-board.ts'

interface FirstStepsProps {
  board: Board
  settings: BoardSettings
  /** Where players are entered, unless it is on the same screen. */
  onOpenPlayers?: () => void
}

/** An action for all tables, the number of a table to break, or the end of the tournament. */
type Step = BoardAction | number | 'end'

/** What is needed most right now. */
function findDueStep(board: Board): Step | undefined {
  // The first condition that holds wins, so the order of the lines is the order of urgency. Moving
  // one changes which button is highlighted in both the panel and the menu.
  const { plan, unseated, isFinalReady, tables, breaks, difference } = board
  // Stands before the check of the draw, so the end is offered even where seats were never drawn
  // or a plan is still unstored.
  if (board.ending) return 'end'
  // A plan that isn't stored yet holds back the steps below; having no plan at all does not.
  if (!board.isDrawn || (plan && !plan.isStored)) return undefined
  if (unseated.length) return 'seatLate'
  // Once the players occupy a single table there is nothing left to bring together, so the step is
  // no longer due.
  if (isFinalReady && getOccupiedTables(tables).length > 1) return 'finalTable'
  // Takes the first highlighted table in the order of tables. A table without an entry in breaks
  // is passed over.
  const surplus = tables.find((table) => breaks[table.table_number]?.shouldHighlight)
  // Breaking a table goes before balancing. With no table to break, a difference of 2 gives
  // 'balance', while 1 or 0 gives nothing.
  return surplus?.table_number ?? (difference > 1 ? 'balance' : undefined)
}

/** Where nobody sits yet: how to begin. */
export function FirstSteps({ board, settings, onOpenPlayers }: FirstStepsProps) {
  // The two parts are independent: before the draw and with nobody playing, the disabled draw
  // button stands above the hint. The hint depends on whether somebody registered is waiting to be
  // confirmed.
  return (
    <>
      {!board.isDrawn && <FirstDraw board={board} tableSizes={settings.board.tableSizes} />}
      {!board.playing.length && (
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
      )}
    </>
  )
}

/** Offered until everybody has been drawn a seat, also when some were given one as they were entered. */
function FirstDraw({ board, tableSizes }: { board: Board; tableSizes: number[] }) {
  // SegmentedControl works with strings, so a size of 9 goes in as "9" and comes back through
  // Number. With no sizes to choose from the selector is left out, and the draw uses what the
  // board has.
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
      <Button
        size="lg"
        leftSection={<Armchair size={20} aria-hidden />}
        disabled={!board.playing.length}
        onClick={board.seatAll}
      >
        НАЧАТЬ РАССАДКУ
      </Button>
    </div>
  )
}

interface StepButtonProps {
  board: Board
  step: Step
  /**
   * Only changes the look of an ordinary action; the end and the breaking of a table look the same
   * either way.
   */
  isDue: boolean
}

function StepButton({ board, step, isDue }: StepButtonProps) {
  // Called before the early returns, because hooks must run in the same order on each render.
  const isWide = useScreen('wide')
  // The ending is a pair: the handler first, then whether it is under way.
  if (step === 'end')
    return (
      <Button px="md" loading={board.ending?.[1]} onClick={board.ending?.[0]}>
        Завершить турнир
      </Button>
    )
  // A number is the table to break. Narrower screens show only "Стол 5" with an icon, so the label
  // for screen readers keeps the full wording, and the no-break space holds word and number
  // together.
  if (typeof step === 'number')
    return (
      <Button
        px="md"
        color="warning"
        aria-label={`Расформировать стол ${step}`}
        leftSection={!isWide && <Split size={18} aria-hidden />}
        onClick={() => board.breakTable(step)}
      >
        {isWide ? `Расформировать стол ${step}` : `Стол\u00a0${step}`}
      </Button>
    )
  // What remains here is a BoardAction, so it can index boardActions below. The empty fallback
  // leaves label and about undefined if the texts don't list the action.
  const [, label, about] = board.texts.actions.find(([action]) => action === step) ?? []
  // Only latecomers are counted. With 3 of them the button's accessible label ends in "(3)",
  // because the visible count is hidden from screen readers; at 0 the plain text is read.
  const waiting = step === 'seatLate' ? board.unseated.length : 0
  return (
    <>
      <Button
        px="md"
        variant={isDue ? 'filled' : 'default'}
        c={step === 'clear' ? 'danger.3' : undefined}
        // It can still be pressed, and then says why not.
        data-disabled={(step === 'openNewTable' && !board.canOpenTable) || undefined}
        title={about}
        aria-label={waiting ? `${label} (${waiting})` : undefined}
        onClick={board.boardActions[step]}
      >
        {label}
      </Button>
      <span className={classes.waiting} aria-hidden>
        <WaitingCount count={waiting} />
      </span>
    </>
  )
}

/**
 * Disappears as soon as one table is marked as the final one.
 */
const FinalNotice = ({ board }: { board: Board }) =>
  !board.tables.some((table) => table.is_final_table) && (
    <p>
      <strong>Финальный стол готов</strong> Осталось {counted(board.playing.length, PLAYERS)}
    </p>
  )

/**
 * Everything that can be done to the whole seating. What is due is filled where it stands, and steps that come up only now
 * and then share the final table's place: no button moves, and no table either.
 */
export function ControlPanel({ board }: { board: Board }) {
  const isPhone = useScreen('phone')
  if (isPhone || !board.isSeated || !board.playing.length) return null
  const due = findDueStep(board)
  // Fills the place of finalTable. If table 7 is due to be broken, its button stands there even
  // when the final is ready. If latecomers are due instead, the final table is still offered
  // there, but unfilled. Otherwise the place stays empty, though its div is still drawn.
  const rare = due === 'end' || typeof due === 'number' ? due : board.isFinalReady && 'finalTable'
  return (
    <section className={classes.panel} aria-label="Панель управления" data-buttons>
      {board.texts.actions.map(([action]) => {
        const step = action === 'finalTable' ? rare : action
        return (
          <div key={action} data-rare={action === 'finalTable' || undefined}>
            {step && <StepButton board={board} step={step} isDue={step === due} />}
            {step === 'finalTable' && <FinalNotice board={board} />}
          </div>
        )
      })}
    </section>
  )
}

/** On a phone the control panel is a menu in the heading, and beside it the step that is due. */
export function BoardMenu({ board }: { board: Board }) {
  const isPhone = useScreen('phone')
  // Unlike the panel, the menu stays when nobody is playing any more.
  if (!isPhone || !board.isSeated) return null
  const due = findDueStep(board)
  // Only an explicit false hides an item; actions not named here are undefined and pass the
  // filter.
  const isShown: Partial<Record<BoardAction, boolean>> = { finalTable: board.isFinalReady }
  const isOff: Partial<Record<BoardAction, boolean>> = { openNewTable: !board.canOpenTable }
  return (
    <div className={classes.menu}>
      {due === 'finalTable' && <FinalNotice board={board} />}
      {due !== undefined && (
        <div className={classes.due}>
          <StepButton board={board} step={due} isDue />
        </div>
      )}
      <RowMenu name="рассадка">
        {board.texts.actions
          .filter(([action]) => isShown[action] !== false)
          .map(([action, label, about]) => {
            // A disabled item can't be pressed to learn the reason, so the reason takes the place
            // of its description.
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
    </div>
  )
}
