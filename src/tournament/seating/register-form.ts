import type { Tables } from '@/core/database.types.ts'
import { freePlaces } from '../record/fields.ts'
import type { EntryActions } from './actions.ts'
import type { Registration } from './queries.ts'
import {
  makePlaceholderEmail,
  type NamedEntry,
  type NameOutcome,
  planNamedEntries,
} from './registration-lists.ts'

/** Whom a registering form needs to know, besides those who are entered already. */
export interface KnownPlayer {
  id: string
  name: string
  avatar_url: string | null
  elo_rating: number
}

export interface RegisterFormProps {
  tournament: Tables<'tournaments'>
  players: KnownPlayer[]
  entries: Registration[]
  actions: EntryActions
  /** «иван петров» is «Иван Петров». */
  ignoresCase?: boolean
  /** Somebody was entered, perhaps a player whom nobody knew. */
  onRegistered: () => void
}

export const hasRoom = ({ tournament, entries }: Pick<RegisterFormProps, 'tournament' | 'entries'>) =>
  freePlaces(tournament, entries.length) > 0

/** What will become of these names. */
export const planNames = (
  names: string[],
  { tournament, players, entries, ignoresCase = false }: RegisterFormProps,
): NamedEntry[] =>
  planNamedEntries(names, {
    players,
    registeredIds: entries.map((entry) => entry.player_id),
    freePlaces: freePlaces(tournament, entries.length),
    ignoresCase,
  })

export const OUTCOME_TEXTS: Record<NameOutcome['kind'], string> = {
  'known player': 'есть в базе',
  'new player': 'новый игрок',
  repeated: 'повтор в списке',
  'already registered': 'уже зарегистрирован',
  'tournament full': 'нет места',
}

export const canEnter = ({ outcome }: NamedEntry) =>
  outcome.kind === 'known player' || outcome.kind === 'new player'

export const toNewEntry = ({ name, outcome }: NamedEntry) => ({
  name,
  email: makePlaceholderEmail(name),
  ...(outcome.kind === 'known player' && { player_id: outcome.playerId }),
})
