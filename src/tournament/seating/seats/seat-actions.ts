import type { Json } from '@/core/backend/database.types.ts'
import type { Message } from '@/core/writing/messages.ts'
import { type EntryContext, placeOf, toDone } from '../entry-context.ts'
import { writeNowOrLater } from '../late-changes.ts'
import type { Entry } from '../queries.ts'
import { namesOf, TAKING_BACK_FAILED, tell, tellTakenBack, toTakeBack } from '../telling.ts'
import type { SeatChange } from './seating.ts'

interface SeatingWords {
  done: Message | (() => Message)
  failed: string
}

/** A change of seat as it was decided: nobody moves when somebody sits elsewhere by now. */
type SeatStep = SeatChange & { from_seat: number }

const backwards = ({ player_id, seat_number, from_seat }: SeatStep): SeatStep => ({
  player_id,
  seat_number: from_seat || null,
  from_seat: seat_number ?? 0,
})

export const seatActions = (context: EntryContext) => {
  const send = (steps: SeatStep[], failed: string, playersPerTable?: number) => {
    const moving = new Set(steps.map(({ player_id }) => player_id))
    return writeNowOrLater(context, {
      procedure: 'assign_tournament_seats',
      args: { p_seats: steps as unknown as Json, p_players_per_table: playersPerTable },
      entries: context.shown.filter(({ player_id }) => moving.has(player_id)),
      answer: true,
      failed,
    })
  }

  const actions = {
    /** Seats many at once, all or nobody; nobody either when one of them sits elsewhere than the screen shows. */
    assignSeats(changes: SeatChange[], { done, failed }: SeatingWords, playersPerTable?: number) {
      const seats = new Map(context.shown.map((entry) => [entry.player_id, entry.seat_number]))
      const steps = changes.map((change) => ({ ...change, from_seat: seats.get(change.player_id) ?? 0 }))
      const sizeBefore = context.tournament.players_per_table ?? undefined
      return context.write({
        ...send(steps, failed, playersPerTable),
        name: 'seats',
        done() {
          const message = typeof done === 'function' ? done() : done
          const undo = () =>
            context.write({
              ...send(steps.map(backwards), TAKING_BACK_FAILED, playersPerTable && sizeBefore),
              name: 'seats',
              done: tellTakenBack(message, []),
            })
          return tell(message, { names: [], offer: toTakeBack(undo) })
        },
      })
    },

    /** Moves a player from where the screen shows him. */
    movePlayer(entry: Entry, seat: number | null): Promise<true | undefined> {
      const { done, failed } = context.rules.texts.move
      const [from, to] = [placeOf(context, entry.seat_number), placeOf(context, seat)]
      const change = writeNowOrLater(context, {
        procedure: 'move_player_seat',
        args: {
          p_player_id: entry.player_id,
          p_seat_number: seat ?? undefined,
          p_from_seat: entry.seat_number ?? 0,
        },
        entries: [entry],
        answer: true,
        failed,
      })
      return context.write({
        ...change,
        name: `seat ${entry.id}`,
        done: () =>
          tell(done(toDone([entry], { from, to })), {
            names: namesOf([entry]),
            offer: toTakeBack(() => actions.movePlayer({ ...entry, seat_number: seat }, entry.seat_number)),
          }),
      })
    },
  }
  return actions
}
