import { type ReactNode, useState } from 'react'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { isFound } from '@/ui/search.ts'
import { useScreen } from '@/ui/use-screen.ts'
import type { EntryActions } from './actions.ts'
import classes from './EntryList.module.css'
import { type Act, EntryRow, type StackMarks } from './EntryRow.tsx'
import { EntrySheet } from './EntrySheet.tsx'
import type { Registration } from './queries.ts'
import type { RowAction } from './row-actions.ts'
import { useLingering } from './use-lingering.ts'

interface EntryListProps {
  entries: Registration[]
  playersPerTable: number | undefined
  /** For lists with players who are out. */
  paidPlaces?: number
  rowActions: RowAction[]
  /** Keep it the same object while nothing in it changes. */
  stacks?: StackMarks
  act: Act
  setChips: EntryActions['setChips']
  /** Shown when nobody is in the list. */
  empty: ReactNode
}

/** A list this long is searched rather than read. */
const LONG_LIST = 9

export function EntryList({
  entries,
  playersPerTable,
  paidPlaces = 0,
  rowActions,
  stacks,
  act,
  setChips,
  empty,
}: EntryListProps) {
  const [searched, setSearched] = useState('')
  const [openId, setOpenId] = useState<string | null>(null)
  const showsAllActions = useScreen('wide')
  const [shown, left] = useLingering(entries)
  if (!shown.length) return empty

  const found = shown.filter((entry) => isFound(searched, entry.player?.name))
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
              paidPlaces={paidPlaces}
              rowActions={rowActions}
              showsAllActions={showsAllActions}
              stacks={stacks}
              hasLeft={left.has(entry.id)}
              act={act}
              onOpen={setOpenId}
            />
          )}
        </RowList>
      ) : (
        <p className={classes.nobody}>Никто не найден: «{searched}»</p>
      )}
      <EntrySheet
        entry={entries.find((entry) => entry.id === openId)}
        playersPerTable={playersPerTable}
        rowActions={rowActions}
        act={act}
        setChips={setChips}
        onClose={() => setOpenId(null)}
      />
    </div>
  )
}
