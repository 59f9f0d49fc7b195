import { groupBy } from '@/core/group-by.ts'
import { plainText } from '@/ui/search.ts'

/** Marks those whom their names alone don't tell apart. */
export function markNamesakes<P extends { name: string }>(people: readonly P[]) {
  const names = groupBy(people, ({ name }) => plainText(name))
  return people.map((person) => ({
    ...person,
    isNamesake: (names.get(plainText(person.name))?.length ?? 0) > 1,
  }))
}
