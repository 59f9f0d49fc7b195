import { backendClient } from '@/core/backend/backend-client.ts'
import { choose } from '@/ui/dialogs/confirm.tsx'
import { CHIPS, counted, formatRubles } from '@/ui/text/format.ts'
import type { Terms } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'

const FEES = ['взнос', 'взноса', 'взносов'] as const
const STACKS = ['стартовый стек', 'стартовых стека', 'стартовых стеков'] as const
const REENTRIES = ['re-entry', 're-entry', 're-entry'] as const
const ADDONS = ['аддон', 'аддона', 'аддонов'] as const

const KNOCKOUTS = ['нокаут', 'нокаута', 'нокаутов'] as const

const chips = (count: number) => counted(count, CHIPS)

/** What was sold or won, by the column that says for how much. */
const SOLD = {
  participation_fee: [FEES, 'entries', formatRubles],
  // Whoever is still expected gets the new one in any case.
  starting_chips: [STACKS, 'playing', chips],
  reentry_fee: [REENTRIES, 'reentries', formatRubles],
  reentry_chips: [REENTRIES, 'reentries', chips],
  additional_fee: [ADDONS, 'additional_sets', formatRubles],
  additional_chips: [ADDONS, 'additional_sets', chips],
  knockout_bounty: [KNOCKOUTS, 'knockouts', formatRps],
} as const

type Changed = Terms & { knockout_bounty: number }

/** How much there is by now. Nothing where that can't be read: then saving says why. */
export async function countSold(tournamentId: string) {
  const { data } = await backendClient
    .from('tournaments')
    .select('counts:tournament_counts(entries, playing, reentries, additional_sets), knockouts(count)')
    .eq('id', tournamentId)
    .maybeSingle()
  return { ...data?.counts[0], knockouts: data?.knockouts[0]?.count }
}

/**
 * A new price is for whatever is sold from now on, unless the old one was a slip. Gives the columns that are to hold for what was
 * sold already, too; undefined when he thinks again.
 */
export async function askAboutSold(
  counts: Awaited<ReturnType<typeof countSold>>,
  before: Changed,
  after: Partial<Changed>,
) {
  // What wasn't sold before, or isn't any more, has no new price.
  const changed = (Object.keys(SOLD) as (keyof Changed)[]).filter(
    (term) => before[term] && after[term] && counts[SOLD[term][1]],
  )
  if (!changed.length) return []
  const sold = changed.map((term) => {
    const [forms, count, worth] = SOLD[term]
    return `${counted(counts[count] ?? 0, forms)} по ${worth(before[term])}`
  })
  const isAll = await choose({
    title: changed.every((term) => term.endsWith('_fee'))
      ? 'Для кого новая цена?'
      : 'Для кого новые условия?',
    text: `Уже есть: ${sold.join(', ')}. Для всех — если там была опечатка.`,
    action: 'Для всех',
    refusal: 'Только для новых',
  })
  if (isAll === undefined) return undefined
  return isAll ? changed : []
}
