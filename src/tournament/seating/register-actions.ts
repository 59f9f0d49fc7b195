import { backendClient } from '@/core/backend-client.ts'
import type { Json } from '@/core/database.types.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { type EntryContext, toDone } from './entry-context.ts'

/** Somebody to enter: a known player by id, anybody else by name. */
interface NewEntry {
  player_id?: string
  name?: string
  email?: string
  phone?: string | null
  telegram?: string | null
  chips?: number
  seat_number?: number | null
}

/** The registering procedure speaks to programs. */
const REFUSALS: Record<string, string> = {
  'Already registered': 'Игрок уже зарегистрирован',
  'Tournament is full': 'Достигнуто максимальное количество игроков',
}

/** Gives for each why he was not entered; null when he was. */
async function register(
  context: EntryContext,
  people: NewEntry[],
  ignoresCase?: boolean,
): Promise<(string | null)[]> {
  const outcomes = await unwrap(
    backendClient.rpc('register_players', {
      p_tournament_id: context.tournament.id,
      p_people: people as Json[],
      p_ignores_case: ignoresCase,
    }),
  )
  return outcomes.map(({ error }) => error && (REFUSALS[error] ?? error))
}

function registerOne(
  context: EntryContext,
  action: 'registerPlayerByName' | 'registerExistingPlayer',
  person: NewEntry,
  ignoresCase?: boolean,
) {
  const { done, failed } = context.rules.texts[action]
  return context.write({
    name: `register ${person.player_id ?? person.name}`,
    async send() {
      const [refusal] = await register(context, [person], ignoresCase)
      if (refusal) throw new Refused(refusal)
      return true
    },
    done: () => done(toDone(undefined, { name: person.name })),
    failed,
  })
}

export const registerActions = (context: EntryContext) => ({
  /** A new player is made of a name that nobody has. */
  registerPlayerByName: (person: NewEntry, ignoresCase?: boolean) =>
    registerOne(context, 'registerPlayerByName', person, ignoresCase),

  registerExistingPlayer: ({ id, name }: { id: string; name: string }) =>
    registerOne(context, 'registerExistingPlayer', { player_id: id, name }),

  /** Gives for each why he was not entered; null when he was. `leftOut` others stood in the same list. */
  bulkRegisterPlayers(people: NewEntry[], leftOut: number, ignoresCase?: boolean) {
    const { done, failed } = context.rules.texts.bulkRegisterPlayers
    return context.write({
      name: 'register',
      send: () => register(context, people, ignoresCase),
      done(refusals) {
        const count = refusals.filter((refusal) => refusal === null).length
        return done(toDone(undefined, { count, missed: people.length - count + leftOut }))
      },
      failed,
    })
  },
})
