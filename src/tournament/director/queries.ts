import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend-client.ts'
import type { Tables } from '@/core/database.types.ts'
import { PUBLIC_PLAYER_COLUMNS } from '@/core/player-record.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'
import { unwrap } from '@/core/write.ts'

export type Tournament = Tables<'tournaments'>

export const tournamentsKey = ['director', 'tournaments']

/** Every tournament the director may see, newest first. */
export function useTournamentList() {
  return useLiveQuery<Tournament[]>({
    queryKey: tournamentsKey,
    queryFn: () =>
      unwrap(backendClient.from('tournaments').select('*').order('created_at', { ascending: false })),
    follows: 'tournaments:all',
  })
}

const readPlayers = () => unwrap(backendClient.from('players').select(PUBLIC_PLAYER_COLUMNS).order('name'))

const playersKey = ['director', 'players']

/** Everybody who can be entered into a tournament, by name. */
export const usePlayerList = () => useQuery({ queryKey: playersKey, queryFn: readPlayers })
