import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, OF_PLAYERS } from '@/ui/text/format.ts'
import { calculateRatings } from './calculate-ratings.ts'

interface Change {
  results: number
  players: number
}

const RESULTS = ['результат', 'результата', 'результатов'] as const

export const describeChange = ({ results, players }: Change) =>
  `${counted(results, RESULTS)} у ${counted(players, OF_PLAYERS)}`

/** True when results may be counted anew, though that changes what is stored. */
export const confirmChange = (title: string, foreseen: Change) =>
  confirm({
    title,
    text: `Изменится ${describeChange(foreseen)}. Исправленные вручную очки посчитаются заново.`,
    action: 'Пересчитать',
  })

/**
 * The same for one tournament, after a look at what would change. Nobody is asked about nothing, and who was asked while a colleague
 * corrected results is asked anew.
 */
export async function confirmRecount(
  tournament: { id: string; name: string | null },
  agreed?: Change,
): Promise<boolean> {
  const { changed_results: results, changed_players } = await calculateRatings({
    tournament_id: tournament.id,
    preview: true,
  })
  const players = changed_players.length
  if (!results || (results === agreed?.results && players === agreed.players)) return true
  const foreseen = { results, players }
  return (
    (await confirmChange(`Пересчитать «${tournament.name}»?`, foreseen)) &&
    confirmRecount(tournament, foreseen)
  )
}
