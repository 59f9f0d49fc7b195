import { clubMembersQuery } from '@/club/members.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { sum } from '@/core/sum.ts'
import { unwrap } from '@/core/writing/write.ts'
import { resolvePlayerStatus } from '@/player/ranks/player-statuses.ts'

export type RatedPlayer = Pick<
  Tables<'players'>,
  'id' | 'name' | 'elo_rating' | 'games_played' | 'wins' | 'manual_rank' | 'avatar_url'
>

/** Whom several clubs have noted stands there once, as on his page. */
async function readPlayers(ids?: string[]) {
  const players: RatedPlayer[] = []
  for (;;) {
    const after = { p_player_ids: ids, p_after_player_id: players.at(-1)?.id }
    const next = await unwrap(backendClient.rpc('get_rated_people', after))
    players.push(...next)
    if (ids || !next.length) return players
  }
}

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
