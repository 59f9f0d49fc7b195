import { clubMembersQuery } from '@/club/members.ts'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { sum } from '@/core/sum.ts'
import { resolvePlayerStatus } from '@/player/ranks/player-statuses.ts'

const PLAYER = 'id, name, elo_rating, games_played, wins, manual_rank, avatar_url'

const readPlayers = (ids?: string[]) =>
  readAllRows(() => {
    const rows = backendClient.from('players').select(PLAYER).order('id')
    return ids ? rows.in('id', ids) : rows
  })

export type RatedPlayer = Awaited<ReturnType<typeof readPlayers>>[number]

/** Everybody whose rating can be corrected: a club's members or, without one, all players. */
export const useRatedPlayers = (clubId?: string) =>
  useLiveQuery<RatedPlayer[]>(
    clubId
      ? clubMembersQuery(clubId)
      : {
          queryKey: ['rated players'],
          queryFn: () => readPlayers(),
          readRows: readPlayers,
          follows: 'admin:players',
        },
  )

export const describeRatedPlayers = (players: readonly RatedPlayer[]) => ({
  averageRating: players.length
    ? Math.round(sum(players.map((player) => player.elo_rating)) / players.length)
    : 0,
  games: sum(players.map((player) => player.games_played)),
})

/** Within a club by what he has achieved there. */
export const rankOf = ({ games_played, wins, elo_rating, manual_rank }: RatedPlayer) =>
  resolvePlayerStatus({ gamesPlayed: games_played, wins, rating: elo_rating }, manual_rank).rank
