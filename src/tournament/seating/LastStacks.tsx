/*
 * Lists the remaining players with an editable stack and the place each would take. The
 * corrections live here in a map by entry id and are also reported through onCount. Places are
 * ranked anew from the corrected stacks, while the rows keep their first order.
 */
import { Text } from '@mantine/core'
import { useState } from 'react'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import classes from './LastStacks.module.css'
import { sortByChips } from './places.ts'

interface LastEntry {
  id: string
  chips: number
  player: { name: string } | null
}

interface LastStacksProps<T extends LastEntry> {
  /** Those still in play, in the order in which they registered. */
  entries: readonly T[]
  onCount: (entry: T, chips: number) => void
}

/** Who gets which place when play ends now, by stacks that can be corrected to what lies on the table. */
export function LastStacks<T extends LastEntry>({ entries, onCount }: LastStacksProps<T>) {
  // The order is fixed on the first render, so a row doesn't move away while its stack is being
  // typed. The copy protects the caller's array from the sort.
  const [listed] = useState(() => sortByChips([...entries]))
  const [counted, setCounted] = useState<ReadonlyMap<string, number>>(new Map())
  // A corrected stack wins over the entry's own, also when it is 0.
  const ranked = sortByChips(entries.map(({ id, chips }) => ({ id, chips: counted.get(id) ?? chips })))
  // After sorting, equal stacks are neighbours, so comparing each with the one before is enough:
  // 5000, 5000, 3000 gives true.
  const isEven = ranked.some(({ chips }, index) => index > 0 && chips === ranked[index - 1]?.chips)
  return (
    <>
      <ol className={classes.list} aria-label="Места по стекам">
        {listed.map((entry) => (
          <li key={entry.id}>
            <PlaceBadge place={ranked.findIndex(({ id }) => id === entry.id) + 1} />
            <span>{entry.player?.name ?? 'Игрок'}</span>
            <WholeNumberInput
              aria-label={`Стек: ${entry.player?.name}`}
              hideControls
              value={counted.get(entry.id) ?? entry.chips}
              onChange={(chips) => {
                // React needs a new map to notice the change; setting a value in the old one
                // wouldn't render.
                setCounted(new Map(counted).set(entry.id, chips))
                onCount(entry, chips)
              }}
            />
          </li>
        ))}
      </ol>
      {isEven && (
        <Text c="warning" size="sm">
          Есть равные стеки: из них выше тот, кто записался раньше
        </Text>
      )}
    </>
  )
}
