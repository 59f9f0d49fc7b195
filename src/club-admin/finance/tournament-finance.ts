import { addonCount, type FeeColumns, reentryCount } from '@/tournament/record/fields.ts'
import { countEntries, entryMoney, type PaidEntry, pricesOf, revenueOf } from '@/tournament/record/money.ts'

/** An entry with its player, as far as money and its story go. */
export interface FinanceRegistration extends PaidEntry {
  id: string
  player_id: string
  player: { id: string; name: string; avatar_url: string | null } | null
  status: string
  final_position: number | null
  reentries: number
  additional_sets: number
  created_at: string
  eliminated_at: string | null
}

type Entries = readonly FinanceRegistration[]

const nicknameOf = ({ player, player_id }: FinanceRegistration) =>
  player?.name ?? `Player ${player_id.slice(0, 8)}`

/** What each has spent, the most first. */
export const listSpends = (tournament: FeeColumns, entries: Entries) =>
  entries
    .map((entry) => ({
      id: entry.player_id,
      nickname: nicknameOf(entry),
      player: entry.player,
      status: entry.status,
      position: entry.final_position,
      reentries: reentryCount(entry),
      additionalSets: addonCount(entry),
      hasTicket: Boolean(entry.ticket_id),
      totalSpent: entryMoney(tournament, entry),
    }))
    .sort((a, b) => b.totalSpent - a.totalSpent)

export type PlayerSpend = ReturnType<typeof listSpends>[number]

/** When he went out for good: whoever came back keeps the time of his first end. */
const endOf = ({ status, eliminated_at }: FinanceRegistration) =>
  status === 'eliminated' ? eliminated_at : null

/** How the field stands and what it brought. */
export function describeFinance(tournament: FeeColumns, entries: Entries) {
  const counts = countEntries(tournament, entries)
  const { entries: totalPlayers, reentries: totalReentries, additional_sets: totalAddons, tickets } = counts
  const revenue = revenueOf(counts)
  const countOf = (status: string) => entries.filter((entry) => entry.status === status).length
  const totalEntries = totalPlayers + totalReentries + totalAddons
  return {
    revenue,
    totalPlayers,
    activePlayers: countOf('playing'),
    eliminatedPlayers: countOf('eliminated'),
    totalReentries,
    totalAddons,
    tickets,
    totalEntries,
    /** How much there is to tell of the tournament; `listActivity` tells the latest. */
    totalEvents: totalEntries + entries.filter(endOf).length,
    averageSpending: totalPlayers && Math.round(revenue.total / totalPlayers),
  }
}

export type TournamentFinanceStats = ReturnType<typeof describeFinance>

export type FinanceActivityType = 'entry' | 'reentry' | 'addon' | 'elimination'

export interface FinanceActivityEntry {
  id: string
  time: string
  type: FinanceActivityType
  player: string
  /** Roubles. */
  amount: number
  description: string
}

const MOST_LISTED = 50

/** The winner is stored as eliminated, too, with place 1. */
const describeEnd = (place: number | null) =>
  place === 1 ? 'Победитель' : place ? `Выбыл #${place}` : 'Выбыл'

/** What happened, the latest first. When a re-entry or an add-on was bought is not known: they stand with the entry. */
export function listActivity(tournament: FeeColumns, entries: Entries): FinanceActivityEntry[] {
  const events = entries.flatMap((entry) => {
    const event = (
      type: FinanceActivityType,
      amount: number,
      description: string,
      time = entry.created_at,
    ): FinanceActivityEntry => ({
      id: `${entry.id} ${description}`,
      time,
      type,
      player: nicknameOf(entry),
      amount,
      description,
    })
    const prices = pricesOf(tournament, entry)
    const several = (type: FinanceActivityType, amounts: number[], name: string) =>
      amounts.map((amount, index) => event(type, amount, `${name} ${index + 1}`))
    const end = endOf(entry)
    return [
      entry.ticket_id ? event('entry', 0, 'Вход по билету') : event('entry', prices.entry, 'Первый вход'),
      ...several('reentry', prices.reentries, 'Реентри'),
      ...several('addon', prices.addons, 'Аддон'),
      ...(end ? [event('elimination', 0, describeEnd(entry.final_position), end)] : []),
    ]
  })
  return events.sort((a, b) => Date.parse(b.time) - Date.parse(a.time)).slice(0, MOST_LISTED)
}
