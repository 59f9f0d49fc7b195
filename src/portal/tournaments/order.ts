import { entryFee, type FeeColumns } from '@/tournament/record/fields.ts'

export const ORDERS = [
  { value: 'date', label: 'По дате' },
  { value: 'buyin-asc', label: 'Бай-ин ↑' },
  { value: 'buyin-desc', label: 'Бай-ин ↓' },
  { value: 'fill', label: 'По заполненности' },
] as const

export type Order = (typeof ORDERS)[number]['value']

interface Compared extends FeeColumns {
  max_players: number | null
  counts: { entries: number }
}

/** Without a limit a field never fills. */
const filled = ({ counts, max_players }: Compared) => (max_players ? counts.entries / max_players : 0)

/** The list comes in the order of the starts, and what compares equal stays in it. */
export function orderTournaments<T extends Compared>(tournaments: readonly T[], order: Order): T[] {
  const weight = {
    date: () => 0,
    'buyin-asc': entryFee,
    'buyin-desc': (one: T) => -entryFee(one),
    fill: (one: T) => -filled(one),
  }[order]
  return [...tournaments].sort((one, other) => weight(one) - weight(other))
}
