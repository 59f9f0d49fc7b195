/** Who stands in a ranking: the columns that every list of players reads. */
export interface RankedPlayer {
  id: string
  name: string
  avatar_url: string | null
  elo_rating: number
  games_played: number
  wins: number
  /** A rank that he was given by hand. */
  manual_rank?: string | null
}
