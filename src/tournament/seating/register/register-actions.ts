import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { ASKS_WHO } from '@/core/who-is-meant.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { atSeat } from '../entries/entry-texts.ts'
import { type EntryContext, placeOf, toDone } from '../entry-context.ts'
import { type Entry, entriesKey } from '../queries.ts'
import { namesOf, TAKING_BACK_FAILED, tell, tellTakenBack, toTakeBack } from '../telling.ts'
import { makePlaceholderEmail, type NamedEntry, type NamedPerson } from './registration-lists.ts'

interface Place {
  chips?: number
  seat_number?: number | null
  /** He comes while the others play, and sits down by lot where no seat is named. */
  is_playing?: boolean
}

/** Somebody to enter: a known player by id, anybody else as he was typed. */
type NewEntry = Place & ({ player_id: string } | NamedPerson)

/** As he was typed, with whom he is taken for, as far as that is known. */
type TypedPerson = NamedPerson & Partial<Pick<NamedEntry, 'player'>>

/** Whom the director has seen in the form is entered, also when others have his name by now. */
const toNamedEntry = ({ name, phone, telegram, player_id, player }: TypedPerson) => ({
  player_id: player?.id ?? player_id,
  name,
  phone,
  telegram,
  email: makePlaceholderEmail(name),
})

/** The registering procedure speaks to programs. */
const REFUSALS: Record<string, string> = {
  'Already registered': 'Игрок уже зарегистрирован',
  'Tournament is full': 'Достигнуто максимальное количество игроков',
  'Several have this name': ASKS_WHO,
}

interface Outcome {
  player_id: string
  /** Why he was not entered. */
  refusal: string | null
  seat?: number
}

interface Entered extends Pick<Outcome, 'player_id' | 'seat'> {
  name: string
}

async function register(context: EntryContext, people: NewEntry[]): Promise<Outcome[]> {
  const outcomes = await unwrap(
    backendClient.rpc('register_players', {
      p_tournament_id: context.tournament.id,
      p_people: people as unknown as Json,
    }),
  )
  return (outcomes as { player_id: string; error: string | null; seat?: number }[]).map(
    ({ error, ...one }) => {
      return { ...one, refusal: error && (REFUSALS[error] ?? error) }
    },
  )
}

export const registerActions = (context: EntryContext) => {
  /** The words about somebody who was entered, where he sits, and the way out again. */
  const tellEntered = (action: 'registerPlayerByName' | 'registerExistingPlayer', entered: Entered) => {
    const { name, player_id, seat } = entered
    const message = context.rules.texts[action].done(toDone([], { name }))
    const takeBack = () =>
      context.write({
        name: `leave ${player_id}`,
        send: () =>
          unwrap(
            backendClient.rpc('remove_tournament_registration', {
              p_tournament_id: context.tournament.id,
              p_player_id: player_id,
            }),
          ),
        done: tellTakenBack(message, [name]),
        failed: TAKING_BACK_FAILED,
      })
    const notes = seat ? [atSeat(placeOf(context, seat))] : []
    return tell(message, { names: [name], notes, offer: toTakeBack(takeBack) })
  }

  async function enter(person: NewEntry) {
    const [outcome] = await register(context, [person])
    if (!outcome || outcome.refusal) throw new Refused(outcome?.refusal ?? undefined)
    return outcome
  }

  return {
    /** For the form, which says the words. Whom nobody knows becomes a new player. */
    async enterByName(person: TypedPerson, place: Place) {
      const entered = await enter({ ...toNamedEntry(person), ...place })
      return tellEntered('registerPlayerByName', { name: person.name, ...entered })
    },

    /** Gives for each why he was not entered, or what became of him. */
    enterByNames: async (people: TypedPerson[], place: Place) =>
      (
        await register(
          context,
          people.map((person) => ({ ...toNamedEntry(person), ...place })),
        )
      ).map(({ refusal, seat }) => ({
        refusal,
        entered: seat ? atSeat(placeOf(context, seat)) : 'зарегистрирован',
      })),

    registerExistingPlayer: ({ id, name }: { id: string; name: string }, place: Place) =>
      context.write({
        name: `register ${id}`,
        send: () => enter({ player_id: id, ...place }),
        done: (entered) => tellEntered('registerExistingPlayer', { name, ...entered }),
        failed: context.rules.texts.registerExistingPlayer.failed,
      }),

    /** Entries of people who didn't come. Their places go to those who wait in the queue. */
    removeRegistrations(entries: Entry[]) {
      const { done, failed } = context.rules.texts.remove
      const ids = entries.map((entry) => entry.id)
      const names = namesOf(entries)
      const message = done(toDone(entries))
      const args = { p_tournament_id: context.tournament.id, p_entry_ids: ids }
      const takeBack = () =>
        context.write({
          name: `enter again ${ids}`,
          send: () => unwrap(backendClient.rpc('return_entries', args)).then(() => true),
          done: tellTakenBack(message, names),
          failed: TAKING_BACK_FAILED,
        })
      // A ticket is its owner's again, and only he pays with it.
      const isPaid = entries.every((entry) => !entry.ticket_id)
      return context.write({
        name: `remove ${ids}`,
        expected: [
          expectChange<Entry[]>(
            entriesKey(context.tournament.id),
            (shown) => shown.filter((entry) => !ids.includes(entry.id)),
            ids,
          ),
        ],
        send: () => unwrap(backendClient.rpc('remove_entries', args)).then(() => true),
        done: tell(message, { names, offer: isPaid ? toTakeBack(takeBack) : undefined }),
        failed,
      })
    },
  }
}
