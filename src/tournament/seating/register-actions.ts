import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { type EntryContext, toDone } from './entry-context.ts'
import { makePlaceholderEmail } from './registration-lists.ts'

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

const toNewPlayer = (name: string) => ({ name, email: makePlaceholderEmail(name) })

/** The registering procedure speaks to programs. */
const REFUSALS: Record<string, string> = {
  'Already registered': 'Игрок уже зарегистрирован',
  'Tournament is full': 'Достигнуто максимальное количество игроков',
}

/** Gives for each why he was not entered; null when he was. */
async function register(context: EntryContext, people: NewEntry[]): Promise<(string | null)[]> {
  const outcomes = await unwrap(
    backendClient.rpc('register_players', {
      p_tournament_id: context.tournament.id,
      p_people: people as Json[],
    }),
  )
  return (outcomes as { error: string | null }[]).map(({ error }) => error && (REFUSALS[error] ?? error))
}

export const registerActions = (context: EntryContext) => ({
  /** For the form, which tells how it ended. A new player is made of a name that nobody has. */
  async enterByName(name: string, more: Omit<NewEntry, 'name'>) {
    const [refusal] = await register(context, [{ ...toNewPlayer(name), ...more }])
    if (refusal) throw new Refused(refusal)
  },

  /** Gives for each why he was not entered; null when he was. */
  enterByNames: (names: string[], chips?: number) =>
    register(
      context,
      names.map((name) => ({ ...toNewPlayer(name), chips })),
    ),

  registerExistingPlayer({ id, name }: { id: string; name: string }) {
    const { done, failed } = context.rules.texts.registerExistingPlayer
    return context.write({
      name: `register ${id}`,
      async send() {
        const [refusal] = await register(context, [{ player_id: id }])
        if (refusal) throw new Refused(refusal)
        return true
      },
      done: () => done(toDone([], { name })),
      failed,
    })
  },
})
