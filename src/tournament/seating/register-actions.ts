import { backendClient } from '@/core/backend-client.ts'
import type { Json } from '@/core/database.types.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { type Desk, toDone } from './desk.ts'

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
async function register(desk: Desk, people: NewEntry[], ignoresCase?: boolean): Promise<(string | null)[]> {
  const outcomes = await unwrap(
    backendClient.rpc('register_players', {
      p_tournament_id: desk.tournament.id,
      p_people: people as Json[],
      p_ignores_case: ignoresCase,
    }),
  )
  return outcomes.map(({ error }) => error && (REFUSALS[error] ?? error))
}

function registerOne(
  desk: Desk,
  deed: 'registerPlayerByName' | 'registerExistingPlayer',
  person: NewEntry,
  ignoresCase?: boolean,
) {
  const { done, failed } = desk.rules.texts[deed]
  return desk.write({
    deed: `register ${person.player_id ?? person.name}`,
    async send() {
      const [refusal] = await register(desk, [person], ignoresCase)
      if (refusal) throw new Refused(refusal)
      return true
    },
    done: () => done(toDone(undefined, { name: person.name })),
    failed,
  })
}

export const registerActions = (desk: Desk) => ({
  /** A new player is made of a name that nobody has. */
  registerPlayerByName: (person: NewEntry, ignoresCase?: boolean) =>
    registerOne(desk, 'registerPlayerByName', person, ignoresCase),

  registerExistingPlayer: ({ id, name }: { id: string; name: string }) =>
    registerOne(desk, 'registerExistingPlayer', { player_id: id, name }),

  /** Gives for each why he was not entered; null when he was. `leftOut` others stood in the same list. */
  bulkRegisterPlayers(people: NewEntry[], leftOut: number, ignoresCase?: boolean) {
    const { done, failed } = desk.rules.texts.bulkRegisterPlayers
    return desk.write({
      deed: 'register',
      send: () => register(desk, people, ignoresCase),
      done(refusals) {
        const count = refusals.filter((refusal) => refusal === null).length
        return done(toDone(undefined, { count, missed: people.length - count + leftOut }))
      },
      failed,
    })
  },
})
