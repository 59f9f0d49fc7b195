import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { nameKey } from '@/core/same-name.ts'
import { ASKS_WHO } from '@/core/who-is-meant.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { takeTurn } from '@/core/writing/turns.ts'
import { offerAgain } from '@/core/writing/use-offer-back.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { asSeen, isStill } from '../decisions.ts'
import { nameEntries } from '../entries/entry-names.ts'
import { atSeat } from '../entries/entry-texts.ts'
import { type EntryContext, lineOf, placeOf, toDone } from '../entry-context.ts'
import { type Entry, entriesKey } from '../queries.ts'
import { listNames, noteOvertaken, TAKE_BACK, TAKING_BACK_FAILED, tell, tellTakenBack } from '../telling.ts'
import { enterBeyondLimit, sendBeyondLimit } from './beyond-limit.ts'
import { makePlaceholderEmail, type NamedEntry, type NamedPerson, type Place } from './registration-lists.ts'

/** Somebody to enter: a known player by id, anybody else as he was typed. */
type NewEntry = Place & ({ player_id: string } | NamedPerson)

/** As he was typed, with whom he is taken for, as far as that is known. */
export type TypedPerson = NamedPerson & Partial<Pick<NamedEntry, 'player'>>

/** Whom the director has seen in the form is entered, also when others have his name by now. */
const toNamedEntry = ({ name, phone, telegram, email, player_id, player }: TypedPerson) => ({
  player_id: player?.id ?? player_id,
  is_checked: player === null,
  name,
  phone,
  telegram,
  email: email ?? makePlaceholderEmail(name),
})

const FULL = 'Tournament is full'
/** Pressed before the form knew whom the names mean. */
const SEVERAL = 'Several have this name'
const DOUBTFUL = 'Может быть, это игрок клуба. Выберите, кто это'

/** Perhaps by another director, a moment ago. */
export const IS_IN = 'Игрок уже зарегистрирован'

/** The registering procedure speaks to programs. */
const REFUSALS: Record<string, string> = {
  'Already registered': IS_IN,
  [FULL]: 'Достигнуто максимальное количество игроков',
  [SEVERAL]: ASKS_WHO,
}

interface Outcome {
  player_id: string
  /** His own, which may be another one than was typed. */
  name?: string
  /** Why he was not entered. */
  error: string | null
  entry_id?: string
  seat?: number
  /** The limit was raised by so many for him. */
  morePlaces?: number
}

interface Entered extends Outcome, Pick<Place, 'is_playing'> {
  name: string
}

/** On a bad line people load the page anew: the browser asks first, as whoever is being entered would be lost with it. */
async function holdPage<T>(work: Promise<T>): Promise<T> {
  const ask = (event: Event) => event.preventDefault()
  addEventListener('beforeunload', ask)
  try {
    return await work
  } finally {
    removeEventListener('beforeunload', ask)
  }
}

/** Of the places that were added for several, each takes his own back with him; the first one those that were missing before. */
const placesFor = (at: number, count: number, more = 0) =>
  at ? Number(at < more) : Math.max(Math.min(more, 1), more - count + 1)

/** `names` say who is meant, where the director is asked. */
async function register(
  context: EntryContext,
  people: NewEntry[],
  names: readonly string[],
  morePlaces?: number,
): Promise<Outcome[]> {
  const { tournament } = context
  const answer = await holdPage(
    unwrap(
      backendClient.rpc('register_players', {
        p_tournament_id: tournament.id,
        p_people: people as unknown as Json,
        p_more_places: morePlaces,
      }),
    ),
  )
  const outcomes = (answer as unknown as Outcome[]).map((one, at) => ({
    ...one,
    morePlaces: placesFor(at, people.length, morePlaces),
  }))
  const isLeft = (_: unknown, index: number) => outcomes[index]?.error === FULL
  const left = people.filter(isLeft)
  if (!left.length) return outcomes
  const comers = { tournamentId: tournament.id, names: names.filter(isLeft) }
  const entered = await enterBeyondLimit(comers, (more) => register(context, left, comers.names, more))
  return outcomes.map((one) => (one.error === FULL ? (entered?.shift() ?? one) : one))
}

interface Comer {
  person: NewEntry
  name: string
}

interface Group {
  comers: Promise<Comer>[]
  sent?: Promise<Map<Promise<Comer>, Outcome | undefined>>
}

/** By the turn that they share. */
const groups = new WeakMap<Promise<unknown>, Group>()

async function registerGroup(context: EntryContext, comers: Promise<Comer>[]) {
  const found = await Promise.allSettled(comers)
  const coming = found.flatMap((one) => (one.status === 'fulfilled' ? one.value : []))
  const outcomes = coming.length
    ? await register(
        context,
        coming.map(({ person }) => person),
        coming.map(({ name }) => name),
      )
    : []
  return new Map(
    comers.filter((_, at) => found[at]?.status === 'fulfilled').map((one, at) => [one, outcomes[at]]),
  )
}

/**
 * Who is entered while others are on their way waits for their answer, and goes out together with whoever waits for it, too: a slow
 * line holds nobody up, and a full tournament asks once. Fails as `comer` does.
 */
async function registerInTurn(context: EntryContext, comer: Promise<Comer>) {
  const turn = takeTurn(`names ${context.tournament.id}`, true)
  const group = groups.get(turn.begun) ?? { comers: [] }
  groups.set(turn.begun, group)
  group.comers.push(comer)
  try {
    await comer
    await turn.begun
    group.sent ??= registerGroup(context, group.comers)
    return (await group.sent).get(comer)
  } finally {
    turn.end()
  }
}

const refusalOf = ({ error }: Outcome) => error && (REFUSALS[error] ?? error)

export const registerActions = (context: EntryContext) => {
  /** The words about somebody who was entered, where he sits, and the way out again. */
  const tellEntered = (action: 'registerPlayerByName' | 'registerExistingPlayer', entered: Entered) => {
    const { name, player_id, entry_id = '', seat, is_playing, morePlaces = 0 } = entered
    const message = context.rules.texts[action].done(toDone([name]))
    const offer = offerAgain(TAKE_BACK, context.write, {
      name: `leave ${player_id}`,
      send: () =>
        unwrap(
          backendClient.rpc('undo_entering', {
            p_tournament_id: context.tournament.id,
            p_entry_ids: [entry_id],
            p_more_places: -morePlaces,
            p_status: is_playing ? 'playing' : 'registered',
          }),
        ).then(() => true),
      done: tellTakenBack(message, [name]),
      failed: `${TAKING_BACK_FAILED}: ${name}`,
    })
    const notes = seat ? [atSeat(placeOf(context, seat))] : []
    return tell(message, { names: [name], notes, offer })
  }

  async function enter(comer: Comer | Promise<Comer>) {
    const outcome = await registerInTurn(context, Promise.resolve(comer))
    if (!outcome || outcome.error) throw new Refused((outcome && refusalOf(outcome)) ?? undefined)
    return outcome
  }

  return {
    /** Whom nobody knows becomes a new player. `sought` comes once it is known whom the name means, or fails where he isn't entered. */
    async enterByName(sought: Promise<TypedPerson>, place: Place) {
      const comer = sought.then((person) => ({
        person: { ...toNamedEntry(person), ...place },
        name: person.name,
      }))
      const entered = await enter(comer)
      return tellEntered('registerPlayerByName', { name: (await comer).name, ...place, ...entered })
    },

    /** Gives for each why he was not entered, or what became of him. */
    enterByNames: async (people: TypedPerson[], place: Place) =>
      (
        await register(
          context,
          people.map((person) => ({ ...toNamedEntry(person), ...place })),
          people.map(({ name }) => name),
        )
      ).map((outcome, index) => {
        const { name = '', phone = '' } = people[index] ?? {}
        const isCalledOtherwise = outcome.name && nameKey(outcome.name) !== nameKey(name)
        return {
          name: name || phone,
          refusal: refusalOf(outcome),
          isLeft: outcome.error === FULL,
          isAsked: outcome.error === SEVERAL || outcome.error === DOUBTFUL,
          entered: [
            isCalledOtherwise && outcome.name,
            outcome.seat ? atSeat(placeOf(context, outcome.seat)) : 'зарегистрирован',
          ]
            .filter(Boolean)
            .join(' · '),
        }
      }),

    registerExistingPlayer: ({ id, name }: { id: string; name: string }, place: Place) =>
      context.write({
        name: `register ${id}`,
        send: () => enter({ person: { player_id: id, ...place }, name }),
        isUndoable: true,
        done: (entered) => tellEntered('registerExistingPlayer', { name, ...place, ...entered }),
        failed: `${context.rules.texts.registerExistingPlayer.failed}: ${name}`,
      }),

    /** Entries of people who didn't come. Their places go to those who wait in the queue. */
    removeRegistrations(entries: Entry[]) {
      const { done, failed } = context.rules.texts.remove
      const nameOf = nameEntries(context.shown, context.tournament.players_per_table)
      const about = listNames(entries.map(nameOf))
      const ids = entries.map((entry) => entry.id)
      const seen: Record<string, Partial<Entry>> = Object.fromEntries(
        entries.map((entry) => [entry.id, asSeen(entry)]),
      )
      const tellRemoved = (kept: string[]) => {
        const left = entries.filter(({ id }) => kept.includes(id))
        const removed = entries.filter((entry) => !left.includes(entry))
        const names = removed.map(nameOf)
        const message = done(toDone(names))
        const returned = { p_tournament_id: context.tournament.id, p_entry_ids: removed.map(({ id }) => id) }
        const offer = offerAgain(TAKE_BACK, context.write, {
          name: `enter again ${ids}`,
          send: () =>
            sendBeyondLimit({ tournamentId: context.tournament.id, names }, (p_more_places) =>
              unwrap(backendClient.rpc('return_entries', { ...returned, p_more_places })),
            ),
          done: tellTakenBack(message, names),
          failed: `${TAKING_BACK_FAILED}: ${listNames(names)}`,
        })
        // A ticket is its owner's again, and only he pays with it.
        const isPaid = removed.every((entry) => !entry.ticket_id)
        return tell(message, { names, notes: [noteOvertaken(left)], offer: isPaid ? offer : undefined })
      }
      return context.write({
        name: `remove ${ids}`,
        line: lineOf(context.tournament),
        expected: [
          expectChange<Entry[]>(
            entriesKey(context.tournament.id),
            (shown) => shown.filter((entry) => !(ids.includes(entry.id) && isStill(entry, seen[entry.id]))),
            ids,
          ),
        ],
        send: () =>
          unwrap(
            backendClient.rpc('remove_entries', {
              p_tournament_id: context.tournament.id,
              p_entry_ids: ids,
              p_seen: seen as Json,
            }),
          ),
        isUndoable: true,
        done: tellRemoved,
        failed: `${failed}: ${about}`,
        about,
      })
    },
  }
}
