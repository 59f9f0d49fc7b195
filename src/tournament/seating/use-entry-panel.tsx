import { useCallback, useMemo, useRef } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { confirm } from '@/ui/confirm.tsx'
import { type EntryRules, useEntryActions } from './actions.ts'
import type { Act } from './EntryRow.tsx'
import { isInPlay } from './entries.ts'
import { groupEntries } from './entry-lists.ts'
import type { Registration } from './queries.ts'
import { useKnockouts } from './use-knockouts.tsx'

interface PanelRules extends EntryRules {
  /** What removing an entry means, asked before it is done. */
  removalText: (name: string, isPlaying: boolean) => string
  /** After an elimination, with the place and how many there still are. */
  onEliminated?: (entry: Registration, place: number, remaining: number) => void
}

/** The lists of a panel that manages entries, and what its rows do. */
export function useEntryPanel(tournament: Tables<'tournaments'>, entries: Registration[], rules: PanelRules) {
  const current = useRef({ entries, rules })
  current.current = { entries, rules }
  const actions = useEntryActions(tournament, rules)
  const { eliminate, change, grantAll, dialog } = useKnockouts(tournament, entries, actions)
  const lists = useMemo(() => groupEntries(entries), [entries])

  const act = useCallback<Act>(
    async (entry, deed) => {
      switch (deed) {
        case 'confirm':
          return actions.confirm([entry])
        case 'restore':
          return actions.restore(entry)
        case 'eliminate': {
          const others = current.current.entries.filter((one) => one.id !== entry.id)
          const place = await eliminate(entry)
          const remaining = others.filter((one) => one.status !== 'eliminated').length
          return place && current.current.rules.onEliminated?.(entry, place, remaining)
        }
        case 'remove': {
          const text = current.current.rules.removalText(entry.player?.name ?? '', isInPlay(entry))
          const question = { title: 'Удалить регистрацию?', text, action: 'Удалить', danger: true }
          return (await confirm(question)) && actions.remove([entry])
        }
        default:
          return change(entry, deed)
      }
    },
    [actions, eliminate, change],
  )

  return { lists, actions, act, grantAll, dialog }
}
