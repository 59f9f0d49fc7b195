/*
 * Draws one table: its name, player count and controls on the felt, and a seat card at each place
 * around it. It keeps no state of its own; the parent passes the table, the marks to show and the
 * callbacks, and clicks on the felt's buttons go back up with the table number. `TableDrawing`
 * does the placing and calls `drawSeat` for each seat, so what a seat looks like is settled here
 * and where it stands is settled there.
 */
import { ActionIcon, Badge, Button } from '@mantine/core'
import { Expand, Split } from 'lucide-react'
import { useCallback } from 'react'
import { counted } from '@/ui/text/format.ts'
import type { EntryAction } from '../../entries/row-actions.ts'
import type { TableBreakInfo } from '../../seats/balancing.ts'
import type { SeatingSeat, SeatingTable, TakenSeat } from '../../seats/seats.ts'
import { SEATS, type TableTexts } from '../board-texts.ts'
import { SeatCard } from './SeatCard.tsx'
import classes from './TableCard.module.css'
import { TableDrawing } from './TableDrawing.tsx'

export interface TableCardProps {
  table: SeatingTable
  texts: TableTexts
  /** Nothing while there is no other table. */
  breakInfo?: TableBreakInfo
  /**
   * Player ids, compared with a seat's `player_id`; entry ids would match nobody here.
   */
  moved: ReadonlySet<string>
  leaderId?: string
  onOpenPlayer: (seat: TakenSeat) => void
  onAct: (id: string, action: EntryAction) => void
  onBreak: (tableNumber: number) => void
  /** Shows this table alone, as large as the screen. */
  onEnlarge?: (tableNumber: number) => void
}

/**
 * Russian needs three forms after a number, in the order one, few, many: 1 игрок, 3 игрока, 5
 * игроков. AVAILABLE keeps the same order.
 */
const MOVED = [
  'игрок будет рандомно рассажен',
  'игрока будут рандомно рассажены',
  'игроков будут рандомно рассажены',
] as const
const AVAILABLE = ['место доступно', 'места доступно', 'мест доступно'] as const

/**
 * The tooltip of both break buttons. When the table can be dissolved it tells how many players
 * would move; otherwise it sets the need against the room, so 3 available seats end the text with
 * "доступно 3".
 */
const explainBreak = ({ canDissolve, playersToMove, availableSeats }: TableBreakInfo) =>
  canDissolve
    ? `Расформировать стол - ${counted(playersToMove, MOVED)} (${counted(availableSeats, AVAILABLE)})`
    : `Нужно ${counted(playersToMove, SEATS)}, доступно ${availableSeats}`

/** One table with everybody who sits there. */
export function TableCard(props: TableCardProps) {
  const { table, texts, breakInfo, moved, leaderId, onOpenPlayer, onAct, onBreak, onEnlarge } = props
  const { table_number, active_players, max_seats, is_final_table, dealer_position } = table
  // `TableDrawing` memoizes its cards on this function, so a new one at each render would redraw
  // every seat. Whatever the card reads has to be in the dependency list, or seats keep showing
  // old marks. The checks for `undefined` matter for free seats: without them a free seat would
  // count as the leader's while `leaderId` is undefined too.
  const drawSeat = useCallback(
    (seat: SeatingSeat) => (
      <SeatCard
        table={table_number}
        seat={seat}
        isDealer={seat.seat_number === dealer_position}
        hasMoved={seat.player_id !== undefined && moved.has(seat.player_id)}
        isLeader={seat.player_id !== undefined && seat.player_id === leaderId}
        free={texts.freeSeat}
        onOpen={onOpenPlayer}
        onAct={onAct}
      />
    ),
    [table_number, dealer_position, moved, leaderId, texts, onOpenPlayer, onAct],
  )
  // Undefined without `breakInfo`. The final table's tone wins over the advice, and neither a
  // final nor an empty table gets a break button. Below, `|| undefined` removes a data attribute
  // altogether, as React would write `false` out as text.
  const isAdvised = breakInfo?.shouldHighlight
  return (
    <TableDrawing
      seats={table.seats}
      tone={is_final_table ? 'final' : isAdvised ? 'advice' : undefined}
      centre={
        <div
          className={classes.centre}
          data-advice={isAdvised || undefined}
          data-final={is_final_table || undefined}
        >
          <div>
            <h4>{is_final_table ? texts.finalName : texts.name(table_number)}</h4>
            <p>
              <strong>
                {active_players}/{max_seats}
              </strong>{' '}
              {texts.players}
            </p>
            {is_final_table && texts.finalRound && <p>{texts.finalRound}</p>}
          </div>
          {onEnlarge && (
            <ActionIcon
              aria-label={`Стол ${table_number} во весь экран`}
              onClick={() => onEnlarge(table_number)}
            >
              <Expand size={18} />
            </ActionIcon>
          )}
          {breakInfo &&
            active_players > 0 &&
            !is_final_table &&
            (isAdvised ? (
              <>
                <Badge size="sm" color="warning">
                  {texts.advised}
                </Badge>
                <Button
                  size="compact-md"
                  color="warning"
                  title={explainBreak(breakInfo)}
                  onClick={() => onBreak(table_number)}
                >
                  РАССАДИТЬ
                </Button>
              </>
            ) : (
              <ActionIcon
                className={classes.break}
                aria-label={`Расформировать стол ${table_number}`}
                title={explainBreak(breakInfo)}
                data-off={!breakInfo.canDissolve || undefined}
                onClick={() => onBreak(table_number)}
              >
                <Split size={18} />
              </ActionIcon>
            ))}
        </div>
      }
      foot={texts.foot(table).filter(Boolean).join(' · ')}
    >
      {drawSeat}
    </TableDrawing>
  )
}
