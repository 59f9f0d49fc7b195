import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { describeClubName, describeLastGame } from './recognition.ts'

/** Limits a search for people; empty, it looks among everybody. */
export interface PeopleScope {
  /** Only members of this club. */
  clubId?: string
  /** Only those without an entry in this tournament. A new number of entries, `entered`, asks again. */
  tournamentId?: string
  entered?: number
  /** Everybody but this player, those whom he has met most often first. */
  metBy?: string
  without?: string[]
  /** How many are listed at once. */
  most?: number
}

const searchPlayers = (text: string, { clubId, tournamentId, metBy, without, most }: PeopleScope) =>
  unwrap(
    backendClient.rpc('search_players', {
      p_sought: text,
      p_club_id: clubId,
      p_tournament_id: tournamentId,
      p_met_by: metBy,
      p_without: without,
      p_limit: most,
    }),
  )

export type FoundPlayer = Awaited<ReturnType<typeof searchPlayers>>[number]

/** What tells somebody from others of his name, and by which one his club knows him, for those who may know it. */
export const describeFound = ({ is_namesake, contact, last_game, club_name }: FoundPlayer) => [
  describeClubName(club_name),
  ...(is_namesake ? [contact, describeLastGame(last_game)] : []),
]

/** People by words of their names. */
export const usePeople = (text: string, scope: PeopleScope) =>
  useQuery({
    queryKey: ['people', scope, text],
    queryFn: () => searchPlayers(text, scope),
    placeholderData: keepPreviousData,
  })
