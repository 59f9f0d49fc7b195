import { backendNow } from '@/core/backend/backend-time.ts'
import { openEntries } from '../../record/entry-windows.ts'
import { isInPlay } from '../entries/entries.ts'
import { type EntryContext, placeOf, seatComers } from '../entry-context.ts'
import { perform, type Undone } from '../perform.ts'
import type { Entry } from '../queries.ts'
import { tellHead } from '../tell-head.ts'
import { toTakeBack } from '../telling.ts'
import type { Knocker } from './knockouts.ts'

/** On an unsteady line two answers may change places, and the places of those who go out follow from the time. */
export const atThisMoment = () => new Date(backendNow()).toISOString()

export interface Exit {
  /** Others may go out while the director is asked who did it. */
  pressedAt?: string
  /** Whoever had been brought back goes out again as of then, and so does who is put out in his stead. */
  goneAt?: string | null
  undoes?: Undone
}

/** How a player goes out, and how he comes back when it was a mistake. Each is the way back from the other. */
export const leavingActions = (context: EntryContext) => {
  const actions = {
    /** Gives the place. */
    async eliminateRegistration(
      entry: Entry,
      knocker?: Knocker,
      { pressedAt = atThisMoment(), goneAt, undoes }: Exit = {},
    ): Promise<number | undefined> {
      const { tournament, shown, rules } = context
      const place = await perform(context, {
        undoes,
        procedure: 'eliminate_player',
        args: {
          p_player_id: entry.player_id,
          p_knocker_id: knocker?.id,
          p_reentries: entry.reentries,
          p_gone_at: goneAt ?? pressedAt,
        },
        lateArgs: { p_additional_sets: entry.additional_sets },
        entries: [entry],
        answer: shown.filter(isInPlay).length,
        words: rules.texts.eliminate,
        outcome: (place) => ({ place, notes: [knocker?.note] }),
        wayBack: (undone) => ({
          ...toTakeBack(() => actions.returnPlayerToSeat(entry, undone), Boolean(undoes)),
          label: 'Вернуть в игру',
        }),
      })
      if (place && !goneAt) tellHead(tournament, shown, entry)
      return place
    },

    /** Undoes an elimination. He sits where he sat, or by lot if that seat is taken by now. */
    returnPlayerToSeat(entry: Entry, undoes?: Undone): Promise<number | undefined> {
      const freeSeat = seatComers(context, [entry]).get(entry.player_id) ?? null
      // The button stands beside the one that sells a re-entry.
      const paysAgain = openEntries(context.tournament, 'club').reentry
      const goneAt = context.shown.find(({ id }) => id === entry.id)?.eliminated_at ?? null
      return perform(context, {
        undoes,
        procedure: 'restore_player',
        args: { p_player_id: entry.player_id, p_free_seat: freeSeat, p_pressed_at: atThisMoment() },
        entries: [entry],
        answer: entry.seat_number ?? freeSeat ?? 0,
        words: context.rules.texts.restore,
        outcome: (seat) => ({
          to: placeOf(context, seat),
          notes: [!undoes && paysAgain ? 'без взноса' : undefined],
        }),
        wayBack: (undone) =>
          toTakeBack(
            () => actions.eliminateRegistration(entry, undefined, { goneAt, undoes: undone }),
            Boolean(undoes),
          ),
      })
    },
  }
  return actions
}
