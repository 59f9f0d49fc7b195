import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { choose } from '@/ui/dialogs/confirm.tsx'
import { CHIPS, counted, formatRubles } from '@/ui/text/format.ts'
import type { Terms } from '../../record/fields.ts'

const FEES = ['взнос', 'взноса', 'взносов'] as const
const STACKS = ['стартовый стек', 'стартовых стека', 'стартовых стеков'] as const
const REENTRIES = ['re-entry', 're-entry', 're-entry'] as const
const ADDONS = ['аддон', 'аддона', 'аддонов'] as const

/** What is sold, by the column that tells its price or chips. */
const SOLD = {
  participation_fee: [FEES, 'entries'],
  // Whoever is still expected gets the new one in any case.
  starting_chips: [STACKS, 'playing'],
  reentry_fee: [REENTRIES, 'reentries'],
  reentry_chips: [REENTRIES, 'reentries'],
  additional_fee: [ADDONS, 'additional_sets'],
  additional_chips: [ADDONS, 'additional_sets'],
} as const satisfies Record<keyof Terms, unknown>

const isFee = (term: keyof Terms) => term.endsWith('_fee')

/**
 * A new price is for whatever is sold from now on, unless the old one was a slip. Gives the columns that are to hold for what was
 * sold already, too; undefined when he thinks again.
 */
export async function askAboutSold(tournamentId: string, before: Terms, after: Partial<Terms>) {
  const sums = 'entries, playing, reentries, additional_sets'
  const counts = await unwrap(
    backendClient.from('tournament_counts').select(sums).eq('tournament_id', tournamentId).maybeSingle(),
  )
  // What wasn't sold before, or isn't any more, has no new price.
  const changed = (Object.keys(SOLD) as (keyof Terms)[]).filter(
    (term) => before[term] && after[term] && counts?.[SOLD[term][1]],
  )
  if (!changed.length) return []
  const sold = changed.map((term) => {
    const [forms, count] = SOLD[term]
    const worth = isFee(term) ? formatRubles(before[term]) : counted(before[term], CHIPS)
    return `${counted(counts?.[count] ?? 0, forms)} по ${worth}`
  })
  const isAll = await choose({
    title: changed.every(isFee) ? 'Для кого новая цена?' : 'Для кого новые условия?',
    text: `Уже куплено: ${sold.join(', ')}. Для всех — если там была опечатка.`,
    action: 'Для всех',
    refusal: 'Только для новых',
  })
  if (isAll === undefined) return undefined
  return isAll ? changed : []
}
