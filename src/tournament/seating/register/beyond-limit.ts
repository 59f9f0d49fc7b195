import { confirm } from '@/ui/dialogs/confirm.tsx'

interface Full {
  max_players: number | null
}

/**
 * Nobody is turned away for a number: the refusal of a full tournament offers to raise its limit, which enters them with the
 * same press. Gives how many places have to be added.
 */
export async function offerPlaces({ max_players }: Full, entered: number, comers = 1) {
  const limit = max_players ?? 0
  const more = Math.max(0, entered - limit) + comers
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
    if (!morePlaces) throw error
    return { answer: await send(morePlaces), morePlaces }
  }
}
