/*
 * Shows a tournament's entries as rows, with a search by name for long lists and a sheet for the
 * one that is opened. Entries pass through useLingering and then the search before they become
 * rows. A row reports a press by id, and the sheet looks that id up among the current entries.
 */
import { type ReactNode, useState } from 'react'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { isFound } from '@/ui/search.ts'
import type { Selection } from '@/ui/selection.ts'
import { useScreen } from '@/ui/use-screen.ts'
import classes from './EntryList.module.css'
import { EntryRow, type StackMarks } from './EntryRow.tsx'
import { EntrySheet } from './EntrySheet.tsx'
import type { Registration } from './queries.ts'
import type { RowAction } from './row-actions.ts'
import type { EntryPanel } from './use-entry-panel.tsx'
import { useLingering } from './use-lingering.ts'

interface EntryListProps {
  panel: EntryPanel
  entries: Registration[]
  rowActions: RowAction[]
  /** Keep it the same object while nothing in it changes. */
  stacks?: StackMarks
  /** Gives each row a check box. */
  selection?: Selection
  /** Shown when nobody is in the list. */
  empty: ReactNode
}

/** A list this long is searched rather than read. */
const LONG_LIST = 9

export function EntryList({ panel, entries, rowActions, stacks, selection, empty }: EntryListProps) {
  const [searched, setSearched] = useState('')
  // The id is kept rather than the entry, so the open sheet shows fresh data after each change and
  // gets undefined once the entry is no longer in the list.
  const [openId, setOpenId] = useState<string | null>(null)
  const showsAllActions = useScreen('wide')
  // The rows shown can include some that entries no longer holds; their ids are in left, which
  // marks them in the list.
  const [shown, left] = useLingering(entries)
  // The check is on the shown rows, so the last one can linger before the empty state replaces it.
  // It has to stay below the hooks, which React needs in the same order on each render.
  if (!shown.length) return empty

  const playersPerTable = panel.tournament.players_per_table ?? undefined
  const found = shown.filter((entry) => isFound(searched, entry.player?.name))
  // The search field also stays while it holds text: if a list of nine shrinks to eight during a
  // search, the text can still be cleared.
  return (
    <div className={classes.whole}>
      {(entries.length >= LONG_LIST || searched) && (
        <SearchField label="Поиск игрока" value={searched} onChange={setSearched} />
      )}
      {found.length ? (
        <RowList rows={found}>
          {(entry) => (
            <EntryRow
              key={entry.id}
              entry={entry}
              playersPerTable={playersPerTable}
              paidPlaces={panel.paidPlaces}
              rowActions={rowActions}
              showsAllActions={showsAllActions}
              stacks={stacks}
              hasLeft={left.has(entry.id)}
              isTicked={selection?.[0].has(entry.id)}
              onTick={selection?.[1]}
              act={panel.act}
              onOpen={setOpenId}
            />
          )}
        </RowList>
      ) : (
        <p className={classes.nobody}>Никто не найден: «{searched}»</p>
      )}
      <EntrySheet
        panel={panel}
        entry={entries.find((entry) => entry.id === openId)}
        rowActions={rowActions}
        onClose={() => setOpenId(null)}
      />
    </div>
  )
}
