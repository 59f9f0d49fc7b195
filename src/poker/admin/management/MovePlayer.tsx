/*
 * Moves a player in two dependent steps, first the table and then one of its free seats. The free
 * seats are worked out from the table rows passed in, not asked for separately. The backend
 * answers whether the move is done or waits for the end of the hand.
 */
import { Select } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { OnlineEntry } from '../../tournaments/queries.ts'
import type { ConsoleTableRow } from '../queries.ts'

interface MovePlayerProps {
  player: OnlineEntry
  tables: ConsoleTableRow[]
  onClose: () => void
}

/**
 * Seats count from 0 to max_players - 1. With six places and seats 0, 2 and 3 taken, this leaves
 * 1, 4 and 5.
 */
const freeSeats = ({ max_players, seats }: ConsoleTableRow) =>
  Array.from({ length: max_players }, (_, seat) => seat).filter(
    (seat) => !seats.some(({ seat_number }) => seat_number === seat),
  )

/** Gives somebody another seat. */
export function MovePlayer({
  player: { tournament_id, player_id, player },
  tables,
  onClose,
}: MovePlayerProps) {
  const form = useSubmitForm({
    of: player_id,
    stored: { table: '', seat: '' },
    // The select holds text, so the seat is turned back into a number, still counted from 0
    // although its label adds one. An empty choice would become 0, a real seat, which is why the
    // form stays blocked until a free seat is chosen.
    submit: (_, { table, seat }) =>
      unwrap(
        backendClient.rpc('move_online_player', {
          p_tournament_id: tournament_id,
          p_player_id: player_id,
          p_table_id: table,
          p_seat: Number(seat),
        }),
      ),
    done: ({ is_waiting }) =>
      is_waiting ? `${player.name} пересядет после раздачи` : `${player.name} перемещён на стол`,
    failed: 'Ошибка перемещения игрока',
    isFleeting: true,
    onDone: onClose,
  })
  const target = tables.find(({ id }) => id === form.values.table)
  // Worked out on each render, so a seat that is taken meanwhile leaves the list and blocks the
  // form. Choosing another table clears the seat, as the same number may be taken there.
  const seats = target ? freeSeats(target).map(String) : []
  return (
    <SubmitForm
      form={form}
      action="Переместить"
      onCancel={onClose}
      isBlocked={!seats.includes(form.values.seat)}
    >
      <Select
        label="Целевой стол"
        placeholder="Выберите стол"
        data={tables.map(({ id, name, seats, max_players }) => ({
          value: id,
          label: `${name} (${seats.length}/${max_players})`,
        }))}
        value={form.values.table || null}
        onChange={(table) => form.set({ table: table ?? '', seat: '' })}
      />
      {target && (
        <Select
          label="Место"
          placeholder="Выберите место"
          data={seats.map((seat) => ({ value: seat, label: `Seat ${Number(seat) + 1}` }))}
          value={form.values.seat || null}
          onChange={(seat) => form.set({ seat: seat ?? '' })}
        />
      )}
    </SubmitForm>
  )
}
