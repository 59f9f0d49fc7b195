import { Text } from '@mantine/core'
import { useEffect, useState } from 'react'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { nameEntries } from '../entries/entry-names.ts'
import type { Entry } from '../queries.ts'
import classes from './LastStacks.module.css'
import { sortByChips } from './places.ts'

/** Twenty stacks take minutes to count, and a phone may load the page anew meanwhile. */
const LEFT = 'counted stacks'

interface LastStacksProps {
  /** Those still in play, in the order in which they registered. */
  entries: readonly Entry[]
  playersPerTable: number | null
  /** What the director has counted already, by entry. */
  counted: ReadonlyMap<string, number>
  onCount: (counted: ReadonlyMap<string, number>) => void
}

/** Who gets which place when play ends now, by stacks that can be corrected to what lies on the table. */
export function LastStacks({ entries, playersPerTable, counted: before, onCount }: LastStacksProps) {
  const nameOf = nameEntries(entries, playersPerTable)
  const chipsOf = (id: string) => entries.find((entry) => entry.id === id)?.chips
  const left = useLeft<[id: string, chips: number, instead: number][]>(LEFT)
  const [counted, setCounted] = useState(() => {
    // Where somebody else has counted since then, that stands.
    const valid = left?.filter(([id, , instead]) => chipsOf(id) === instead) ?? []
    return new Map([...before, ...valid.map(([id, chips]) => [id, chips] as const)])
  })
  useLeaving(LEFT, () =>
    counted.size ? Array.from(counted, ([id, chips]) => [id, chips, chipsOf(id)]) : undefined,
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, with what an earlier page has left
  useEffect(() => onCount(counted), [])
  const ranked = sortByChips(
    entries.map((entry) => ({ ...entry, chips: counted.get(entry.id) ?? entry.chips })),
  )
  // Nobody moves while his stack is typed.
  const [listed] = useState(ranked)
  const isEven = ranked.some(({ chips }, index) => index > 0 && chips === ranked[index - 1]?.chips)
  return (
    <>
      {/* Its room stays: while a stack is typed it may be as large as another for a moment. */}
      <Text c="warning" size="sm" mt="sm" style={{ visibility: isEven ? undefined : 'hidden' }}>
        Есть равные: выше тот, кто записался раньше
      </Text>
      <ol className={classes.list} aria-label="Места по стекам">
        {listed.map((entry) => (
          <li key={entry.id}>
            <PlaceBadge place={ranked.findIndex(({ id }) => id === entry.id) + 1} />
            <span>{nameOf(entry)}</span>
            <WholeNumberInput
              aria-label={`Стек: ${nameOf(entry)}`}
              hideControls
              value={counted.get(entry.id) ?? entry.chips}
              onChange={(chips) => {
                const next = new Map(counted).set(entry.id, chips)
                setCounted(next)
                onCount(next)
              }}
            />
          </li>
        ))}
      </ol>
    </>
  )
}
