import { backendClient } from '@/core/backend/backend-client.ts'
import { takeTurn } from '@/core/writing/turns.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { listNames } from '../telling.ts'

/** Who is to be entered, and where. */
interface Comers {
  tournamentId: string
  names: readonly string[]
}

/** How many places have to be added; undefined when the director leaves the limit as it is. */
async function askForPlaces({ tournamentId, names }: Comers) {
  // What the screen shows may be older than the refusal.
  const { max_players, tournament_counts } = await unwrap(
    backendClient
      .from('tournaments')
      .select('max_players, tournament_counts(entries)')
      .eq('id', tournamentId)
      .single(),
  )
  const limit = max_players ?? 0
  const more = (tournament_counts[0]?.entries ?? 0) + names.length - limit
  // Somebody has left meanwhile.
  if (more <= 0) return 0
  const isAgreed = await confirm({
    title: 'Мероприятие заполнено',
    text: `Максимальное количество участников: ${limit}. ${
      names.length > 1 ? `Не поместились: ${names.length} (${listNames(names)})` : `Нет места: ${names[0]}`
    }`,
    action: `Поднять лимит до ${limit + more} и добавить`,
    refusal: 'Не добавлять',
  })
  return isAgreed ? more : undefined
}

/**
 * Nobody is turned away for a number: the refusal of a full tournament offers to raise its limit, which enters them with the
 * same press. Several who are refused one after another are asked about in turn, each with the limit that holds by then.
 */
export async function enterBeyondLimit<T>(
  comers: Comers,
  enter: (morePlaces: number) => Promise<T>,
): Promise<T | undefined> {
  const turn = takeTurn(`limit ${comers.tournamentId}`)
  try {
    await turn.begun
    const morePlaces = await askForPlaces(comers)
    return morePlaces === undefined ? undefined : await enter(morePlaces)
  } finally {
    turn.end()
  }
}

/** What the database refuses with then. */
const FULL = 'PT416'

/** Sends what enters people, and where the tournament is full once more with the places that the director adds. */
export async function sendBeyondLimit<T>(
  comers: Comers,
  send: (morePlaces?: number) => Promise<T>,
): Promise<{ answer: T; morePlaces: number }> {
  try {
    return { answer: await send(), morePlaces: 0 }
  } catch (error) {
    if ((error as { code?: string }).code !== FULL) throw error
    const entered = await enterBeyondLimit(comers, async (morePlaces) => ({
      answer: await send(morePlaces),
      morePlaces,
    }))
    if (!entered) throw error
    return entered
  }
}
