import { backendClient } from '@/core/backend/backend-client.ts'
import { choose } from '@/ui/dialogs/confirm.tsx'
import { CHIPS, counted, formatRubles } from '@/ui/text/format.ts'
import { type Terms, termsOf } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'

const FEES = ['взнос', 'взноса', 'взносов'] as const
const STACKS = ['стартовый стек', 'стартовых стека', 'стартовых стеков'] as const
const REENTRIES = ['re-entry', 're-entry', 're-entry'] as const
const ADDONS = ['аддон', 'аддона', 'аддонов'] as const

const KNOCKOUTS = ['нокаут', 'нокаута', 'нокаутов'] as const

const chips = (count: number) => counted(count, CHIPS)

/** What was sold or won, by the column that says for how much. */
const SOLD = {
  participation_fee: [FEES, formatRubles],
  starting_chips: [STACKS, chips],
  reentry_fee: [REENTRIES, formatRubles],
  reentry_chips: [REENTRIES, chips],
  additional_fee: [ADDONS, formatRubles],
  additional_chips: [ADDONS, chips],
  knockout_bounty: [KNOCKOUTS, formatRps],
} as const

type Changed = Terms & { knockout_bounty: number }

/** What there is by now. Nothing where that can't be read: then saving says why. */
export async function readSold(tournamentId: string) {
  const { data } = await backendClient
    .from('tournaments')
    .select(
      'entries:tournament_registrations(status, reentries, additional_sets, earlier_terms), knockouts(bounty_rps)',
    )
    .eq('id', tournamentId)
    .maybeSingle()
  return data ?? { entries: [], knockouts: [] }
}

type Sold = Awaited<ReturnType<typeof readSold>>

/** How often it was sold for just that. */
function countSold({ entries, knockouts }: Sold, term: keyof Changed, worth: number) {
  if (term === 'knockout_bounty') return knockouts.filter(({ bounty_rps }) => bounty_rps === worth).length
  const timesOf = (entry: Sold['entries'][number]) => {
    if (term.startsWith('reentry')) return entry.reentries
    if (term.startsWith('additional')) return entry.additional_sets
    // Whoever is still expected gets the new stack in any case.
    return term === 'participation_fee' || entry.status === 'playing' ? 1 : 0
  }
  const sold = entries.flatMap((entry) => termsOf(entry, term, timesOf(entry), worth))
  return sold.filter((one) => one === worth).length
}

/**
 * A new price is for whatever is sold from now on, unless the old one was a slip. Gives the columns that are to hold for what was
 * sold by it, too; undefined when he thinks again.
 */
export async function askAboutSold(sold: Sold, before: Changed, after: Partial<Changed>) {
  // What wasn't sold before, or isn't any more, has no new price.
  const changed = (Object.keys(SOLD) as (keyof Changed)[])
    .filter((term) => before[term] && after[term])
    .map((term) => ({ term, count: countSold(sold, term, before[term]) }))
    .filter(({ count }) => count)
  if (!changed.length) return []
  const listed = changed.map(({ term, count }) => {
    const [forms, worth] = SOLD[term]
    return `${counted(count, forms)} по ${worth(before[term])}`
  })
  const isAll = await choose({
    title: changed.every(({ term }) => term.endsWith('_fee'))
      ? 'Для кого новая цена?'
      : 'Для кого новые условия?',
    text: `Уже есть: ${listed.join(', ')}. Если это была опечатка, выберите «Для всех».`,
    action: 'Для всех',
    refusal: 'Только для новых',
  })
  if (isAll === undefined) return undefined
  return isAll ? changed.map(({ term }) => term) : []
}
