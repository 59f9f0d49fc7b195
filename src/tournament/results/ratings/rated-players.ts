import { readAllRows } from '@/core/all-rows.ts'
import { backendClient } from '@/core/backend-client.ts'
import { resolvePlayerStatus } from '@/core/ranks/player-statuses.ts'
import { sum } from '@/core/sum.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'

const PLAYER = 'id, name, elo_rating, games_played, wins, manual_rank, avatar_url'

/** A club's members with the figures they have there; who has none yet is shown with his own. */
async function readMembers(clubId: string, ids?: string[]) {
  const members = await readAllRows(() => {
    const rows = backendClient
      .from('clan_members')
      .select(`player:players(${PLAYER}, club_ratings(elo_rating, games_played, wins))`)
      .eq('clan_id', clubId)
      .eq('player.club_ratings.clan_id', clubId)
      .order('id')
    return ids ? rows.in('player_id', ids) : rows
  })
  return members.map(({ player: { club_ratings, ...player } }) => ({ ...player, ...club_ratings[0] }))
}

const readPlayers = (ids?: string[]) =>
  readAllRows(() => {
    const rows = backendClient.from('players').select(PLAYER).order('id')
    return ids ? rows.in('id', ids) : rows
  })

export type RatedPlayer = Awaited<ReturnType<typeof readPlayers>>[number]

/** Everybody whose rating can be corrected: a club's members or, without one, all players. */
export const useRatedPlayers = (clubId?: string) =>
  useLiveQuery<RatedPlayer[]>({
    queryKey: ['rated players', clubId ?? 'all'],
    queryFn: () => (clubId ? readMembers(clubId) : readPlayers()),
    readRows: (ids) => (clubId ? readMembers(clubId, ids) : readPlayers(ids)),
    follows: clubId ? [`club:${clubId}:members`, `club:${clubId}:rating`] : 'players:all',
  })

export const describeRatedPlayers = (players: readonly RatedPlayer[]) => ({
  averageRating: players.length
    ? Math.round(sum(players.map((player) => player.elo_rating)) / players.length)
    : 0,
  games: sum(players.map((player) => player.games_played)),
})

/** Within a club by what he has achieved there. */
export const rankOf = ({ games_played, wins, elo_rating, manual_rank }: RatedPlayer) =>
  resolvePlayerStatus({ gamesPlayed: games_played, wins, rating: elo_rating }, manual_rank).rank
