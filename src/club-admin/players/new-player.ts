import { STARTING_RATING } from '@/player/ratings.ts'

/** The dialog that adds somebody to the club begins with this. */
export const EMPTY_CLUB_PLAYER = {
  name: '',
  phone: '',
  email: '',
  telegram_username: '',
  games_played: 0,
  wins: 0,
  top3: 0,
  elo_rating: STARTING_RATING,
}

export type NewClubPlayer = typeof EMPTY_CLUB_PLAYER

type Past = Pick<NewClubPlayer, 'games_played' | 'wins' | 'top3'>

export const findContradiction = ({ games_played, wins, top3 }: Past) =>
  Math.max(wins, top3) > games_played ? 'Побед и призовых мест больше, чем турниров' : undefined

/** Which figures are to be stored. */
export interface ToldFigures {
  rating: boolean
  /** With victories and places. */
  games: boolean
}

const beyondBeginner = ({ games_played, wins, top3, elo_rating }: NewClubPlayer): ToldFigures => ({
  rating: elo_rating !== EMPTY_CLUB_PLAYER.elo_rating,
  games: Math.max(games_played, wins, top3) > 0,
})

/** A person as the backend takes him. Figures that are left out stay as they are stored. */
export function toStoredPlayer(player: NewClubPlayer, told = beyondBeginner(player)) {
  const { games_played: games, wins, top3, elo_rating: rating, ...person } = player
  return { ...person, ...(told.rating && { rating }), ...(told.games && { games, wins, top3 }) }
}
