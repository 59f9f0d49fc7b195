import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'

/**
 * Nobody is turned away for a number: the refusal of a full tournament offers to raise its limit, which enters them with the
 * same press. Gives how many places have to be added.
 */
export async function offerPlaces(tournamentId: string, comers = 1) {
  // What the screen shows may be older than the refusal.
  const { max_players, tournament_counts } = await unwrap(
    backendClient
      .from('tournaments')
      .select('max_players, tournament_counts(entries)')
      .eq('id', tournamentId)
      .single(),
  )
  const limit = max_players ?? 0
  const more = (tournament_counts[0]?.entries ?? 0) + comers - limit
  // Somebody has left meanwhile.
  if (more <= 0) return 0
  const isAgreed = await confirm({
    title: 'Мероприятие заполнено',
    text: `Максимальное количество участников: ${limit}${comers > 1 ? `. Не поместились: ${comers}` : ''}`,
    action: `Поднять лимит до ${limit + more} и добавить`,
    refusal: 'Не добавлять',
  })
  return isAgreed ? more : undefined
}

/** What the database refuses with then. */
const FULL = 'PT416'

/** Sends what enters people, and where the tournament is full once more with the places that the director adds. */
export async function sendBeyondLimit<T>(
  send: (morePlaces?: number) => Promise<T>,
  offer: () => Promise<number | undefined>,
): Promise<{ answer: T; morePlaces: number }> {
  try {
    return { answer: await send(), morePlaces: 0 }
  } catch (error) {
    const morePlaces = (error as { code?: string }).code === FULL ? await offer() : undefined
    if (morePlaces === undefined) throw error
    return { answer: await send(morePlaces), morePlaces }
  }
}
