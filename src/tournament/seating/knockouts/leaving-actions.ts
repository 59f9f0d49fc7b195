import { backendNow } from '@/core/backend/backend-time.ts'
import { isInPlay } from '../entries/entries.ts'
import { type EntryContext, placeOf, seatComers, toDone } from '../entry-context.ts'
import { writeNowOrLater } from '../late-changes.ts'
import type { Entry } from '../queries.ts'
import { tellHead } from '../tell-head.ts'
import { namesOf, tell, toTakeBack } from '../telling.ts'
import type { Knocker } from './knockouts.ts'

/** How a player goes out, and how he comes back when it was a mistake. Each is the way back from the other. */
export const leavingActions = (context: EntryContext) => {
  const actions = {
    /** Gives the place. Who had been brought back by mistake goes out again as of `goneAt`. */
    async eliminateRegistration(
      entry: Entry,
      knocker?: Knocker,
      goneAt?: string | null,
    ): Promise<number | undefined> {
      const { done, failed } = context.rules.texts.eliminate
      const p_gone_at = goneAt ?? undefined
      const change = writeNowOrLater(context, {
        procedure: 'eliminate_player',
        args: {
          p_player_id: entry.player_id,
          p_knocker_id: knocker?.id,
          p_reentries: entry.reentries,
          p_gone_at,
        },
        lateArgs: { p_gone_at: p_gone_at ?? new Date(backendNow()).toISOString() },
        entries: [entry],
        answer: context.shown.filter(isInPlay).length,
        failed,
      })
      const { tournament, shown } = context
      const place = await context.write({
        ...change,
        name: `eliminate ${entry.id}`,
        done: (place) =>
          tell(done(toDone([entry], { place })), {
            names: namesOf([entry]),
            notes: [knocker?.note],
            offer: { label: 'Вернуть в игру', accept: () => actions.returnPlayerToSeat(entry), isUndo: true },
          }),
      })
      if (place && !goneAt) tellHead(tournament, shown, entry)
      return place
    },

    /** Undoes an elimination. He sits where he sat, or by lot if that seat is taken by now. */
    returnPlayerToSeat(entry: Entry): Promise<number | undefined> {
      const freeSeat = seatComers(context, [entry]).get(entry.player_id) ?? null
      const { done, failed } = context.rules.texts.restore
      const goneAt = context.shown.find(({ id }) => id === entry.id)?.eliminated_at
      const change = writeNowOrLater(context, {
        procedure: 'restore_player',
        args: { p_player_id: entry.player_id, p_free_seat: freeSeat },
        entries: [entry],
        answer: entry.seat_number ?? freeSeat ?? 0,
        failed,
      })
      return context.write({
        ...change,
        name: `restore ${entry.id}`,
        done: (seat) =>
          tell(done(toDone([entry], { to: placeOf(context, seat) })), {
            names: namesOf([entry]),
            offer: toTakeBack(() => actions.eliminateRegistration(entry, undefined, goneAt)),
          }),
      })
    },
  }
  return actions
}
