import { CloseButton, TextInput } from '@mantine/core'
import { Search } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useScreen } from '@/ui/use-screen.ts'
import type { EntryActions } from './actions.ts'
import classes from './EntryList.module.css'
import { type Act, EntryRow, type StackMarks } from './EntryRow.tsx'
import { EntrySheet } from './EntrySheet.tsx'
import type { Registration } from './queries.ts'
import type { RowAction } from './row-actions.ts'
import { Stretches } from './Stretches.tsx'
import { useLingering } from './use-lingering.ts'

interface EntryListProps {
  entries: Registration[]
  playersPerTable: number | undefined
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

const hasName = (name: string | undefined, searched: string) =>
  (name ?? '').toLocaleLowerCase('ru').includes(searched.trim().toLocaleLowerCase('ru'))

export function EntryList({
  entries,
  playersPerTable,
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

  const found = searched.trim() ? shown.filter((entry) => hasName(entry.player?.name, searched)) : shown
  return (
    <>
      {(entries.length >= LONG_LIST || searched) && (
        <TextInput
          className={classes.search}
          placeholder="Поиск..."
          aria-label="Поиск игрока"
          leftSection={<Search size={18} aria-hidden />}
          rightSection={
            searched && <CloseButton aria-label="Очистить поиск" onClick={() => setSearched('')} />
          }
          value={searched}
          onChange={(event) => setSearched(event.currentTarget.value)}
        />
      )}
      {found.length ? (
        <Stretches rows={found} className={classes.list}>
          {(entry) => (
            <EntryRow
              key={entry.id}
              entry={entry}
              playersPerTable={playersPerTable}
              rowActions={rowActions}
              showsAllActions={showsAllActions}
              stacks={stacks}
              hasLeft={left.has(entry.id)}
              act={act}
              onOpen={setOpenId}
            />
          )}
        </Stretches>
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
    </>
  )
}
