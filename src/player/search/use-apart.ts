import { useMemo } from 'react'
import { groupBy } from '@/core/group-by.ts'
import { plainText } from '@/ui/lists/search.ts'
import { tellApart, useKnownPlayers } from './recognition.ts'

interface Person {
  id: string
  name: string
}

/** Those who have one name, together. */
export const findNamesakes = <T>(people: readonly T[], nameOf: (one: T) => string | undefined) =>
  [...groupBy(people, (one) => plainText(nameOf(one) ?? '')).values()].filter(({ length }) => length > 1)

/** What whoever runs a club knows of those in a list who have one name, by player: it tells them apart. */
export function useApart(
  clubId: string | null,
  people: readonly Person[],
  { hasRatings = false } = {},
): ReadonlyMap<string, string> {
  const names = useMemo(
    () => findNamesakes(people, ({ name }) => name).map(([first]) => ({ name: first?.name })),
    [people],
  )
  const { data } = useKnownPlayers(clubId, names)
  return useMemo(
    () =>
      new Map(
        data?.flatMap((namesakes) => {
          const notes = tellApart(namesakes, hasRatings)
          return namesakes.map(({ id }, index) => [id, notes[index] ?? ''] as const)
        }),
      ),
    [data, hasRatings],
  )
}
