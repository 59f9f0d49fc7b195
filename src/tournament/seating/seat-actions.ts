import type { Messages } from '@/core/writing/messages.ts'
import { type EntryContext, placeOf, toDone } from './entry-context.ts'
import { writeNowOrLater } from './late-changes.ts'
import type { Registration } from './queries.ts'
import type { SeatChange } from './seating.ts'

export const seatActions = (context: EntryContext) => ({
  /** Seats many at once, all or nobody; nobody either when one of them sits elsewhere than the screen shows. */
  assignSeats(changes: SeatChange[], texts: Messages<true> & { failed: string }, playersPerTable?: number) {
    const seated = new Map(context.shown.map((entry) => [entry.player_id, entry]))
    const p_seats = changes.map((change) => {
      return { ...change, from_seat: seated.get(change.player_id)?.seat_number ?? 0 }
    })
    const change = writeNowOrLater(context.tournament.id, {
      procedure: 'assign_tournament_seats',
      args: { p_seats, p_players_per_table: playersPerTable },
      entries: changes.flatMap(({ player_id }) => seated.get(player_id) ?? []),
      answer: true,
      failed: texts.failed,
    })
    return context.write({ ...change, ...texts, name: 'seats' })
  },

  /** Moves a player from where the screen shows him. */
  movePlayer(entry: Registration, seat: number) {
    const { done, failed } = context.rules.texts.move
    const [from, to] = [placeOf(context, entry.seat_number), placeOf(context, seat)]
    const change = writeNowOrLater(context.tournament.id, {
      procedure: 'move_player_seat',
      args: { p_player_id: entry.player_id, p_seat_number: seat, p_from_seat: entry.seat_number ?? 0 },
      entries: [entry],
      answer: true,
      failed,
    })
    return context.write({
      ...change,
      name: `seat ${entry.id}`,
      done: () => done(toDone([entry], { from, to })),
    })
  },

  /** Undoes an elimination. He sits where he sat, or on the free seat if that is taken by now. */
  returnPlayerToSeat(entry: Registration, freeSeat: number | null) {
    const { done, failed } = context.rules.texts.restore
    const change = writeNowOrLater(context.tournament.id, {
      procedure: 'restore_player',
      args: { p_player_id: entry.player_id, p_free_seat: freeSeat },
      entries: [entry],
      answer: freeSeat ?? 0,
      failed,
    })
    return context.write({
      ...change,
      name: `restore ${entry.id}`,
      done: (seat) => done(toDone([entry], { to: placeOf(context, seat) })),
    })
  },
})
