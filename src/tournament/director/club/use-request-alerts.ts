import { useEffect, useEffectEvent, useRef } from 'react'
import { playTones, type Tone } from '@/core/device/tones.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { hasRequest } from '../../seating/entries/entries.ts'
import type { Entry } from '../../seating/queries.ts'

const BELL: Tone[] = [{ frequency: 880, start: 0, length: 500, gain: 0.3, shape: 'strike' }]

/** Tells the director of each player who begins to ask for something; gives how many are asking. */
export function useRequestAlerts(entries: Entry[] | undefined, onAnswer: () => void) {
  const asking = entries?.filter(hasRequest)
  const seen = useRef<Set<string>>(undefined)
  const answer = useEffectEvent(onAnswer)

  useEffect(() => {
    if (!asking) return
    const news = asking.filter(({ id }) => seen.current && !seen.current.has(id))
    seen.current = new Set(asking.map(({ id }) => id))
    if (!news.length) return
    const kinds = [
      news.some((entry) => entry.pending_reentry) && 'Re-entry',
      news.some((entry) => entry.pending_addon) && 'Доп. набор',
    ]
    toast.warning(
      `🔔 Новый запрос: ${kinds.filter(Boolean).join(' / ')}`,
      news.map(({ player }) => player?.name ?? 'Игрок').join(', '),
      { label: 'К запросам', accept: () => answer() },
    )
    playTones(BELL)
  })

  return asking?.length
}
