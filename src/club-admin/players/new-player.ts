/** The dialog that adds somebody to the club begins with this. */
export const EMPTY_CLUB_PLAYER = {
  name: '',
  phone: '',
  email: '',
  telegram_username: '',
  games_played: 0,
  wins: 0,
  top3: 0,
  elo_rating: 100,
}

export type NewClubPlayer = typeof EMPTY_CLUB_PLAYER

type Past = Pick<NewClubPlayer, 'games_played' | 'wins' | 'top3'>

export const findContradiction = ({ games_played, wins, top3 }: Past) =>
  Math.max(wins, top3) > games_played ? 'Побед и призовых мест больше, чем турниров' : undefined

/** As the backend takes a person. Figures of a beginner are left out, so that he keeps those that he has there. */
export function toWire(player: NewClubPlayer, replacesFigures = false) {
  const { games_played: games, wins, top3, elo_rating: rating, ...person } = player
  const hasPast = games > 0 || wins > 0 || top3 > 0 || rating !== EMPTY_CLUB_PLAYER.elo_rating
  return hasPast || replacesFigures ? { ...person, rating, games, wins, top3 } : person
}
