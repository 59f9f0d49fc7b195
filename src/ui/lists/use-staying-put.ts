import { useEffect, useState } from 'react'
import { LINGER_MS, useStillness } from './use-lingering.ts'

interface Places<T> {
  rows: readonly T[]
  answerTo: string
  /** As they stand on the screen, with those that have gone. */
  shown: readonly T[]
}

const orderOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join()

/** Everybody where he stood, as he is by now; who is new comes in where he belongs. */
export function keepPlaces<T extends { id: string }>(rows: readonly T[], before: readonly T[]): readonly T[] {
  const now = new Map(rows.map((row) => [row.id, row]))
  const shown = before.map((row) => now.get(row.id) ?? row)
  const known = new Set(before.map(({ id }) => id))
  for (const [index, row] of rows.entries()) if (!known.has(row.id)) shown.splice(index, 0, row)
  return orderOf(shown) === orderOf(rows) ? rows : shown
}

/**
 * For lists whose rows are pressed one after another: they stay where they are for a while, though one has gone or another
 * figure would sort them anew. `answerTo` names what was asked for, such as a search: other rows come at once. Gives what
 * `useLingering` gives.
 */
export function useStayingPut<T extends { id: string }>(rows: readonly T[], answerTo = '') {
  const [places, setPlaces] = useState<Places<T>>({ rows, answerTo, shown: rows })
  if (rows !== places.rows || answerTo !== places.answerTo)
    setPlaces({
      rows,
      answerTo,
      shown: answerTo === places.answerTo ? keepPlaces(rows, places.shown) : rows,
    })
  const { shown } = places
  const isKept = shown !== places.rows
  const due = isKept && orderOf(places.rows)
  useEffect(() => {
    if (due === false) return
    const timer = setTimeout(() => setPlaces((now) => ({ ...now, shown: now.rows })), LINGER_MS)
    return () => clearTimeout(timer)
  }, [due])
  const present = new Set(isKept ? places.rows.map(({ id }) => id) : undefined)
  const left = new Set(isKept ? shown.flatMap(({ id }) => (present.has(id) ? [] : id)) : undefined)
  return [shown, left, useStillness(orderOf(shown))] as const
}
