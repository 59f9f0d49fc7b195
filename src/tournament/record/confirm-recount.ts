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

const askAbout = (title: string, foreseen: Change) =>
  confirm({
    title,
    text: `Изменится ${describeChange(foreseen)}. Исправленные вручную очки посчитаются заново.`,
    action: 'Пересчитать',
  })

/** Others may correct results all evening. */
const MOST_ASKED = 2

/**
 * Whether results may be counted anew, though that changes what is stored: what `foresee` says of it, and null without a yes. Nobody
 * is asked about nothing, and who was asked while a colleague corrected results is asked anew.
 */
export async function confirmChange<C extends Change>(
  title: string,
  foresee: () => Promise<C>,
): Promise<C | null> {
  let agreed: C | undefined
  for (let asked = 0; ; asked++) {
    const foreseen = await foresee()
    const isSame = foreseen.results === agreed?.results && foreseen.players === agreed.players
    if (!foreseen.results || isSame || asked === MOST_ASKED) return foreseen
    if (!(await askAbout(title, foreseen))) return null
    agreed = foreseen
  }
}

/** The same for one tournament. */
export async function confirmRecount({ id, name }: { id: string; name: string | null }): Promise<boolean> {
  const foreseen = await confirmChange(`Пересчитать «${name}»?`, async () => {
    const { changed_results, changed_players } = await calculateRatings({ tournament_id: id, preview: true })
    return { results: changed_results, players: changed_players.length }
  })
  return foreseen !== null
}
