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

/** The same for one tournament, after a look at what would change. Nobody is asked about nothing. */
export async function confirmRecount({ id, name }: { id: string; name: string | null }): Promise<boolean> {
  const { changed_results, changed_players } = await calculateRatings({ tournament_id: id, preview: true })
  const foreseen = { results: changed_results, players: changed_players.length }
  return !changed_results || confirmChange(`Пересчитать «${name}»?`, foreseen)
}
