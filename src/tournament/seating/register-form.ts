/*
 * Plans what will become of names while they are typed, and says which outcomes may be entered.
 * The names pass a delay, then the player search, and meet the entries and free places in
 * planNamedEntries.
 */
import { useDebouncedValue } from '@mantine/hooks'
import { freePlaces } from '../record/fields.ts'
import { useNamedPlayers } from './queries.ts'
import { type NamedEntry, type NameOutcome, planNamedEntries } from './registration-lists.ts'
import type { EntryPanel } from './use-entry-panel.tsx'

/** Whoever types is not interrupted by an answer to each letter. */
const TYPING_MS = 250

/** What will become of these names. */
export function useNamedEntries(
  names: string[],
  { tournament, entries }: Pick<EntryPanel, 'tournament' | 'entries'>,
): NamedEntry[] {
  // One string compares by value; a new array at each render would keep restarting the delay.
  const typed = names.join('\n')
  const [sought] = useDebouncedValue(typed, TYPING_MS)
  const { data } = useNamedPlayers(tournament.id, sought ? sought.split('\n') : [], entries.length)
  // An answer for “Ив” says nothing about “Иван”: until both texts agree, no players are passed.
  return planNamedEntries(names, {
    players: sought === typed ? data : undefined,
    registeredIds: entries.map((entry) => entry.player_id),
    freePlaces: freePlaces(tournament, entries.length),
  })
}

export const OUTCOME_TEXTS: Record<NameOutcome, string> = {
  'known player': 'есть в базе',
  'new player': 'новый игрок',
  repeated: 'повтор в списке',
  'already registered': 'уже зарегистрирован',
  'tournament full': 'нет места',
  sought: '…',
}

/**
 * 'sought' is among them, so nobody has to wait for the search.
 */
const ENTERABLE: NameOutcome[] = ['known player', 'new player', 'sought']

export const canEnter = ({ outcome }: NamedEntry) => ENTERABLE.includes(outcome)
