import { resolveImageUrl } from '@/core/files/images.ts'
import { platformName } from '@/core/site/platform-name.ts'
import type { RankedPlayer } from '@/player/ranked-player.ts'
import { formatSigned } from '@/ui/text/format.ts'
import type { ProfileResult } from '../queries.ts'

/** What a result card shows; only the name, the place and the rating have to be there. */
export interface ResultCard {
  playerName: string
  position: number
  eloRating: number
  totalPlayers?: number
  eloChange?: number
  tournamentName?: string
  clubName?: string
  clubColor?: string
  prizeRps?: number
  avatarUrl?: string
  globalRank?: number
  gamesPlayed?: number
  wins?: number
}

/** Place, change, prize and names are those of one tournament; the other figures are the player's of today. */
export const toResultCard = (player: RankedPlayer, result: ProfileResult): ResultCard => ({
  playerName: player.name,
  position: result.position ?? 1,
  totalPlayers: result.field_size ?? undefined,
  eloRating: player.elo_rating,
  eloChange: result.elo_change,
  tournamentName: result.tournament_name,
  clubName: result.club_name ?? undefined,
  clubColor: result.club_color ?? undefined,
  prizeRps: getPrizeRps(result.prize_amount),
  avatarUrl: resolveImageUrl(player.avatar_url),
  gamesPlayed: player.games_played,
  wins: player.wins,
})

/** Ten roubles of a prize are a point. */
export const getPrizeRps = (prize: number | null) => (prize && prize > 0 ? Math.floor(prize / 10) : undefined)

export const getMedal = (position: number) => ['🥇', '🥈', '🥉'][position - 1] ?? '🏆'

export const getPictureName = (playerName: string) => `poker-result-${playerName.replace(/\s/g, '_')}.png`

/** What goes along with the picture. */
export function describeForSharing({ playerName, position, tournamentName, eloRating }: ResultCard) {
  const where = tournamentName ? ` в ${tournamentName}` : ''
  return {
    title: `${playerName} — ${getMedal(position)} ${position} место`,
    text: `${playerName} занял ${position} место${where} | ELO: ${eloRating}`,
  }
}

/** The card in words, for where pictures can't go; `site` is the platform's address. */
export function describeCard(card: ResultCard, site: string): string {
  const { playerName, position, totalPlayers, eloRating, eloChange, tournamentName, clubName, prizeRps } =
    card
  return [
    `${getMedal(position)} ${playerName}`,
    `Позиция: ${position}${totalPlayers ? `/${totalPlayers}` : ''}`,
    `ELO: ${eloRating}${eloChange ? ` (${formatSigned(eloChange)})` : ''}`,
    tournamentName && `Турнир: ${tournamentName}`,
    clubName && `Клуб: ${clubName}`,
    prizeRps && `Приз: ${prizeRps} RPS`,
    '',
    `🃏 ${platformName()} — ${site}`,
  ]
    .filter((line) => typeof line === 'string')
    .join('\n')
}
