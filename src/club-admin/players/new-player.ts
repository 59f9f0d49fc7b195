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

const FIGURES = { rating: 'elo_rating', games: 'games_played', wins: 'wins', top3: 'top3' } as const

/** Which figures are to be stored. */
export type ToldFigures = Record<keyof typeof FIGURES, boolean>

function beyondBeginner({ games_played, wins, top3, elo_rating }: NewClubPlayer): ToldFigures {
  const hasPlayed = Math.max(games_played, wins, top3) > 0
  const isRated = elo_rating !== EMPTY_CLUB_PLAYER.elo_rating
  return { rating: isRated, games: hasPlayed, wins: hasPlayed, top3: hasPlayed }
}

/** A person as the backend takes him. Figures that are left out stay as they are stored. */
export function toStoredPlayer(player: NewClubPlayer, told = beyondBeginner(player)) {
  const { name, phone, email, telegram_username } = player
  const figures = (Object.keys(FIGURES) as (keyof ToldFigures)[]).filter((figure) => told[figure])
  return {
    name,
    phone,
    email,
    telegram_username,
    ...Object.fromEntries(figures.map((figure) => [figure, player[FIGURES[figure]]])),
  }
}
