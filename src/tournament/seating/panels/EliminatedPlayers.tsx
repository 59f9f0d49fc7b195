/*
 * Lists the eliminated players in order of place, with the row actions the panel's settings grant
 * them. A caller's title replaces the default heading and also drops the caption and the count
 * badge.
 */
import { Badge } from '@mantine/core'
import { UserX } from 'lucide-react'
import { useMemo } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { sortByPlace } from '../ending/places.ts'
import { EntryList } from '../entries/EntryList.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'

interface EliminatedPlayersProps {
  panel: EntryPanel
  title?: string
  /**
   * Borrows the type of the sorting function's second parameter, so the accepted values follow
   * that function. Left out, it passes undefined there.
   */
  from?: Parameters<typeof sortByPlace>[1]
}

/** Who is out, and what brings him back. */
export function EliminatedPlayers({ panel, title, from }: EliminatedPlayersProps) {
  const { eliminated } = panel.lists
  // Sorting is repeated when the list or the direction changes, not on unrelated renders of the
  // panel.
  const entries = useMemo(() => sortByPlace(eliminated, from), [eliminated, from])
  return (
    <EntryList
      heading={{
        level: 3,
        title: title ?? 'Выбывшие игроки',
        caption: !title && entries.length > 0 && 'Порядок выбывания',
        children: !title && entries.length > 0 && (
          <Badge size="lg" variant="default">
            Выбыло {entries.length}
          </Badge>
        ),
      }}
      panel={panel}
      entries={entries}
      rowActions={panel.rowActions.eliminated}
      empty={
        <EmptyState
          icon={UserX}
          title={panel.settings.viewer === 'club' ? 'Нет выбывших игроков' : 'Никто еще не выбыл'}
        />
      }
    />
  )
}
