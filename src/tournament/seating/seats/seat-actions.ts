import type { Json } from '@/core/backend/database.types.ts'
import type { Wording } from '../entries/entry-texts.ts'
import type { EntryContext } from '../entry-context.ts'
import { perform, type Undone } from '../perform.ts'
import type { Entry } from '../queries.ts'
import { toTakeBack } from '../telling.ts'
import { findEmptiedTables, type SeatChange, withDisplaced } from './seating.ts'
import { DEFAULT_PLAYERS_PER_TABLE, findPlace, type SeatedEntry } from './seats.ts'

/** A change of seat as it was decided: nobody moves when somebody sits elsewhere by now. */
type SeatStep = SeatChange & { from_seat: number }

const backwards = ({ player_id, seat_number, from_seat }: SeatStep): SeatStep => ({
  player_id,
  seat_number: from_seat || null,
  from_seat: seat_number ?? 0,
})

export const seatActions = (context: EntryContext) => {
  const actions = {
    /**
     * Seats many at once, all or nobody; nobody either when somebody sits elsewhere than he was `seen` when it was decided, or at
     * a table that all others leave.
     */
    assignSeats(seen: SeatedEntry[], changes: SeatChange[], words: Wording, playersPerTable?: number) {
      const { shown, tournament } = context
      // Who has gone out since it was planned may be back, and sit somewhere, by the time that it is taken back.
      const present = shown.filter(({ status }) => status !== 'eliminated')
      const seats = new Map([...present, ...seen].map((entry) => [entry.player_id, entry.seat_number]))
      const playing = new Set(present.map(({ player_id }) => player_id))
      const steps = withDisplaced(present, changes)
        .filter(({ player_id }) => playing.has(player_id))
        .map((change) => ({ ...change, from_seat: seats.get(change.player_id) ?? 0 }))
      const moving = new Set(steps.map(({ player_id }) => player_id))
      const sizeBefore = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
      const assign = (steps: SeatStep[], playersPerTable: number | undefined, p_emptied?: number[]) => ({
        procedure: 'assign_tournament_seats' as const,
        args: { p_seats: steps as unknown as Json, p_players_per_table: playersPerTable, p_emptied },
        entries: shown.filter(({ player_id }) => moving.has(player_id)),
        answer: true as const,
      })
      return perform(context, {
        ...assign(steps, playersPerTable, findEmptiedTables(seen, changes, sizeBefore)),
        content: changes,
        words,
        isAboutAll: true,
        backwards: () => assign(steps.map(backwards), playersPerTable && sizeBefore),
      })
    },

    /** Moves a player from where the screen shows him. */
    movePlayer(
      entry: Entry,
      seat: number | null,
      playersPerTable: number,
      undoes?: Undone,
    ): Promise<true | undefined> {
      return perform(context, {
        content: seat,
        undoes,
        procedure: 'move_player_seat',
        args: {
          p_player_id: entry.player_id,
          p_seat_number: seat ?? undefined,
          p_from_seat: entry.seat_number ?? 0,
          p_players_per_table: playersPerTable,
        },
        entries: [entry],
        answer: true,
        words: context.rules.texts.move,
        outcome: () => ({
          from: findPlace(entry.seat_number, playersPerTable),
          to: findPlace(seat, playersPerTable),
        }),
        wayBack: (undone) =>
          toTakeBack(
            () =>
              actions.movePlayer({ ...entry, seat_number: seat }, entry.seat_number, playersPerTable, undone),
            Boolean(undoes),
          ),
      })
    },
  }
  return actions
}
