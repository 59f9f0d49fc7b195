import { backendClient } from '@/core/backend-client.ts'
import type { Json } from '@/core/database.types.ts'
import { unwrap } from '@/core/write.ts'
import type { Messages } from '@/core/writing/messages.ts'
import { RESTORED } from './entries.ts'
import { type EntryContext, placeOf, toDone } from './entry-context.ts'
import { withEntryChanges } from './places.ts'
import type { Registration } from './queries.ts'
import { type SeatChange, withSeatChanges } from './seating.ts'

export const seatActions = (context: EntryContext) => ({
  /** Seats many at once, all or nobody; nobody either when one of them sits elsewhere than the screen shows. */
  assignSeats(changes: SeatChange[], texts: Messages<true>, playersPerTable?: number) {
    const seats = new Map(context.shown.map((entry) => [entry.player_id, entry.seat_number ?? 0]))
    const p_seats = changes.map((change) => ({ ...change, from_seat: seats.get(change.player_id) }))
    return context.write({
      ...texts,
      name: 'seats',
      expected: {
        ids: context.shown.filter((entry) => seats.has(entry.player_id)).map((entry) => entry.id),
        apply: (entries) => withSeatChanges(entries, changes),
      },
      async send() {
        await unwrap(
          backendClient.rpc('assign_tournament_seats', {
            p_tournament_id: context.tournament.id,
            p_seats: p_seats as Json,
            p_players_per_table: playersPerTable,
          }),
        )
        return true as const
      },
    })
  },

  /** Moves a player from where the screen shows him. */
  movePlayer(entry: Registration, seat: number) {
    const { done, failed } = context.rules.texts.move
    const [from, to] = [placeOf(context, entry.seat_number), placeOf(context, seat)]
    return context.write({
      name: `seat ${entry.id}`,
      expected: {
        ids: [entry.id],
        apply: (entries) => withSeatChanges(entries, [{ player_id: entry.player_id, seat_number: seat }]),
      },
      async send() {
        await unwrap(
          backendClient.rpc('move_player_seat', {
            p_tournament_id: context.tournament.id,
            p_player_id: entry.player_id,
            p_seat_number: seat,
            p_from_seat: entry.seat_number ?? 0,
          }),
        )
        return true
      },
      done: () => done(toDone(entry, { from, to })),
      failed,
    })
  },

  /** Undoes an elimination. He sits where he sat, or on the free seat if that is taken by now. */
  returnPlayerToSeat(entry: Registration, freeSeat: number | null) {
    const { done, failed } = context.rules.texts.restore
    return context.write({
      name: `restore ${entry.id}`,
      expected: {
        ids: [entry.id],
        apply: (entries) => withEntryChanges(entries, new Map([[entry.id, RESTORED]])),
      },
      async send() {
        const { data, error } = await backendClient.rpc('restore_player', {
          p_tournament_id: context.tournament.id,
          p_player_id: entry.player_id,
          p_free_seat: freeSeat,
        })
        if (error) throw error
        return { seat: data }
      },
      done: ({ seat }) => done(toDone(entry, { to: placeOf(context, seat) })),
      failed,
    })
  },
})
