import type { Registration } from './queries.ts'

/** Makes of the entries what a change will make of them; on entries that have it already, nothing. */
export type Expectation = (entries: Registration[]) => Registration[]

interface Foresight {
  /** As they were last read. */
  stored: Registration[]
  /** What is on its way to the backend, the oldest first. */
  underway: Expectation[]
}

/** By tournament, as long as there is something on its way. */
const foresights = new Map<string, Foresight>()

const look = ({ stored, underway }: Foresight) =>
  underway.reduce((entries, expected) => expected(entries), stored)

/** What to show of entries that have just been read: they may not know yet what is on its way. */
export function withForeseen(tournamentId: string, stored: Registration[]): Registration[] {
  const foresight = foresights.get(tournamentId)
  if (!foresight) return stored
  foresight.stored = stored
  return look(foresight)
}

/** What to show while a change is on its way, and what once it is stored or refused. */
export function foresee(tournamentId: string, shown: Registration[], expected: Expectation) {
  const foresight = foresights.get(tournamentId) ?? { stored: shown, underway: [] }
  foresights.set(tournamentId, foresight)
  foresight.underway.push(expected)
  return {
    shown: look(foresight),
    settle(isStored: boolean) {
      foresight.underway = foresight.underway.filter((other) => other !== expected)
      if (isStored) foresight.stored = expected(foresight.stored)
      if (!foresight.underway.length) foresights.delete(tournamentId)
      return look(foresight)
    },
  }
}
