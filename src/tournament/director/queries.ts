import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/all-rows.ts'
import { backendClient } from '@/core/backend-client.ts'
import type { Tables } from '@/core/database.types.ts'
import { PUBLIC_PLAYER_COLUMNS } from '@/core/player-record.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'

export type Tournament = Tables<'tournaments'>

export const tournamentsKey = ['director', 'tournaments']

/** Every tournament the director may see, newest first. */
export function useTournamentList() {
  return useLiveQuery<Tournament[]>({
    queryKey: tournamentsKey,
    queryFn: () =>
      readAllRows(() =>
        backendClient.from('tournaments').select('*').order('created_at', { ascending: false }).order('id'),
      ),
    follows: 'tournaments:all',
  })
}

const readPlayers = () =>
  readAllRows(() => backendClient.from('players').select(PUBLIC_PLAYER_COLUMNS).order('name').order('id'))

const playersKey = ['director', 'players']

/** Everybody who can be entered into a tournament, by name. */
export const usePlayerList = () => useQuery({ queryKey: playersKey, queryFn: readPlayers })
