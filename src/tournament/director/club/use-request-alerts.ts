import { useEffect, useEffectEvent, useRef } from 'react'
import { playTones, type Tone, useSounds } from '@/core/device/tones.ts'
import { toast } from '@/ui/feedback/toast.ts'
import type { Tournament } from '../../record/queries.ts'
import { asksForSeat, hasRequest, WITH_TICKET } from '../../seating/entries/entries.ts'
import { nameEntries } from '../../seating/entries/entry-names.ts'
import type { Entry } from '../../seating/queries.ts'

const BELL: Tone[] = [{ frequency: 880, start: 0, length: 500, gain: 0.3, shape: 'strike' }]

/** What a player asks for, each with the moment in which he did. */
const listRequests = (entry: Entry, tournament: Tournament) =>
  [
    { kind: 'Re-entry', at: entry.pending_reentry && entry.pending_reentry_at },
    { kind: 'Доп. набор', at: entry.pending_addon && entry.pending_addon_at },
    { kind: 'Поздняя регистрация', at: asksForSeat(entry, tournament) && entry.created_at },
  ].filter(({ at }) => at)

/**
 * Tells the director of each player who begins to ask for something; gives how many are asking. An answer that is taken
 * back, or that another director was quicker to give, leaves a request that he has heard of already.
 */
export function useRequestAlerts(entries: Entry[] | undefined, tournament: Tournament, onAnswer: () => void) {
  const heard = useRef<Set<string>>(undefined)
  const answer = useEffectEvent(onAnswer)
  useSounds()

  useEffect(() => {
    if (!entries) return
    const before = heard.current
    const requests = entries.flatMap((entry) =>
      listRequests(entry, tournament).map(({ kind, at }) => ({
        kind,
        entry,
        key: `${entry.id} ${kind} ${at}`,
      })),
    )
    heard.current = new Set([...(before ?? []), ...requests.map(({ key }) => key)])
    const news = before ? requests.filter(({ key }) => !before.has(key)) : []
    if (!news.length) return
    const asking = new Set(news.map(({ entry }) => entry))
    const nameOf = nameEntries(entries, tournament.players_per_table)
    toast.warning(
      `🔔 Новый запрос: ${[...new Set(news.map(({ kind }) => kind))].join(' / ')}`,
      [...asking]
        .map((entry) =>
          entry.ticket_id && asksForSeat(entry, tournament)
            ? `${nameOf(entry)} (${WITH_TICKET})`
            : nameOf(entry),
        )
        .join(', '),
      { label: 'К запросам', accept: () => answer() },
    )
    playTones(BELL)
  })

  return entries?.filter((entry) => hasRequest(entry, tournament)).length
}
