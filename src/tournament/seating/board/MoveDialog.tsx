/*
 * Lets a director pick a new seat for one player and hands the choice to onMove. MoveDialog
 * decides whether the modal is open and remembers whom it shows, while SeatChoice holds the pick
 * and works out the target, the obstacle and the drawing from the current tables on each render.
 */
import { Button, Text, UnstyledButton } from '@mantine/core'
import { useState } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { counted } from '@/ui/text/format.ts'
import type { EntryActions } from '../actions.ts'
import { atSeat } from '../entries/entry-texts.ts'
import type { Entry } from '../queries.ts'
import { findMoveObstacle } from '../seats/seating.ts'
import {
  encodeSeatNumber,
  findFreeSeat,
  findPlace,
  getFreeSeats,
  isTaken,
  type SeatingTable,
  type SeatPlace,
} from '../seats/seats.ts'
import { SEATS } from './board-texts.ts'
import classes from './MoveDialog.module.css'
import { TableDrawing } from './tables/TableDrawing.tsx'

interface MoveDialogProps {
  /** Nobody: closed. */
  entry: Entry | undefined
  tables: SeatingTable[]
  onMove: EntryActions['movePlayer']
  onClose: () => void
}

/** Another seat for a player: first the table, then one of its free seats. */
export function MoveDialog({ entry, tables, onClose, onMove }: MoveDialogProps) {
  // The closing dialog keeps its player and his neighbours while it fades: he sits elsewhere by now.
  const [last, setLast] = useState({ entry, tables })
  // Setting state while rendering makes React render again at once; the condition is false by
  // then, so it doesn't loop. When entry becomes undefined nothing is copied, and the last player
  // stays.
  if (entry && (entry !== last.entry || tables !== last.tables)) setLast({ entry, tables })
  if (!last.entry) return null
  // The id is the key of SeatChoice, so another entry starts with a fresh choice and doesn't
  // inherit the last pick.
  const { id, player } = last.entry
  return (
    <Modal opened={Boolean(entry)} onClose={onClose} title={`Переместить ${player?.name ?? 'игрока'}`}>
      <SeatChoice key={id} entry={last.entry} tables={last.tables} onMove={onMove} onClose={onClose} />
    </Modal>
  )
}

function SeatChoice({ entry, tables, onMove, onClose }: MoveDialogProps & { entry: Entry }) {
  /** Another director may move him meanwhile: then it takes another choice to move him on. */
  const [{ picked, seen }, choose] = useState<{ picked?: SeatPlace; seen: number | null }>({
    seen: entry.seat_number,
  })
  // Notes the seat he has now along with the pick. If the dialog opened with him on 12 and he was
  // moved to 25, the two differ and the button is blocked until a new pick stores 25.
  const setPicked = (picked: SeatPlace) => choose({ picked, seen: entry.seat_number })
  const playersPerTable = tables[0]?.max_seats
  const from = findPlace(entry.seat_number, playersPerTable)
  // Until something is picked a target is proposed: first by a search given his present table,
  // then by one without it.
  const to = picked ?? findFreeSeat(tables, from?.table) ?? findFreeSeat(tables)
  if (!to) return <Text>Свободных мест нет ни за одним столом.</Text>

  // Any text here is shown as a warning and disables the button; a move made meanwhile comes
  // before the check of the target.
  const obstacle =
    entry.seat_number === seen
      ? findMoveObstacle(tables, { playerId: entry.player_id, from, to })
      : `Игрока уже пересадили: ${atSeat(from).toLowerCase()}`
  // Its length serves as the table size both for encoding the seat and for onMove, so the two
  // agree.
  const seats = tables.find((table) => table.table_number === to.table)?.seats ?? []
  // Closes first and doesn't wait for the move, so the dialog is gone whatever the outcome.
  const move = () => {
    onClose()
    onMove(entry, encodeSeatNumber(to.table, to.seat, seats.length), seats.length)
  }
  return (
    <>
      <fieldset className={classes.tables}>
        <legend>Выберите стол</legend>
        {tables.map(({ table_number: table }) => {
          // Choosing a table picks its first free seat: with 3, 5 and 8 free it takes 3, and the
          // label counts the other two plus one. A full table gives no seat and is disabled.
          const [seat, ...others] = getFreeSeats(tables, table)
          return (
            <UnstyledButton
              key={table}
              className={classes.choice}
              aria-pressed={table === to.table}
              disabled={!seat}
              onClick={() => seat && setPicked({ table, seat })}
            >
              Стол {table}
              <small>{seat ? counted(others.length + 1, SEATS) : 'нет мест'}</small>
            </UnstyledButton>
          )
        })}
      </fieldset>
      <fieldset className={classes.seats}>
        <legend>Выберите место</legend>
        <TableDrawing seats={seats} centre={<strong>Стол {to.table}</strong>}>
          {(seat) =>
            isTaken(seat) ? (
              <div className={classes.neighbour}>{seat.player_name}</div>
            ) : (
              <UnstyledButton
                className={classes.choice}
                aria-label={`Место ${seat.seat_number}`}
                aria-pressed={seat.seat_number === to.seat}
                onClick={() => setPicked({ table: to.table, seat: seat.seat_number })}
              >
                {seat.seat_number}
              </UnstyledButton>
            )
          }
        </TableDrawing>
      </fieldset>
      {obstacle && (
        <Text c="warning" role="alert">
          {obstacle}. Выберите другое место
        </Text>
      )}
      <Button
        className={classes.move}
        fullWidth
        size="lg"
        mt="lg"
        disabled={Boolean(obstacle)}
        onClick={move}
      >
        Переместить: стол {to.table}, место {to.seat}
      </Button>
    </>
  )
}
