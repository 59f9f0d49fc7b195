import { POKER_AVATAR_IMAGES } from '@/core/files/images.ts'
import { counted, GAMES } from '@/ui/text/format.ts'
import { STARTING_RATING } from '../ratings.ts'

/** The figures that a status is earned by. */
export interface StatusStats {
  gamesPlayed: number
  wins: number
  rating: number
}

/** Only live tournaments count as games: beside points that were won online, that is said. */
export const hasWonOnlyOnline = ({ gamesPlayed, rating }: StatusStats) =>
  !gamesPlayed && rating > STARTING_RATING

export const countGames = (stats: StatusStats) =>
  hasWonOnlyOnline(stats) ? '0 живых игр' : counted(stats.gamesPlayed, GAMES)

interface Thresholds {
  games?: number
  wins?: number
  rating?: number
}

/** What tiers of ranks are called, their colour, and what reaching one is worth. */
const RARITIES = {
  initiate: { label: 'Новичок', color: 'zinc', xp: 25 },
  soldier: { label: 'Игрок', color: 'amber', xp: 50 },
  captain: { label: 'Ветеран', color: 'blue', xp: 100 },
  underboss: { label: 'Мастер', color: 'purple', xp: 150 },
  boss: { label: 'Элита', color: 'rose', xp: 250 },
  godfather: { label: 'Легенда', color: 'cyan', xp: 500 },
}

type Rarity = keyof typeof RARITIES

export const getRarityInfo = (rarity: Rarity) => RARITIES[rarity] ?? RARITIES.initiate

export interface PlayerStatus {
  /** What a player's record holds when the status was given by hand. */
  id: string
  name: string
  title: string
  /** What has to be done for it. */
  description: string
  avatar: string
  /** Every threshold has to be reached. */
  requirement: Thresholds
  color: string
  rarity: Rarity
  icon: string
}

const status = (
  number: number,
  [id, name, title, icon]: readonly [id: string, name: string, title: string, icon: string],
  [rarity, color]: readonly [Rarity, color: string],
  requirement: Thresholds,
  description: string,
): PlayerStatus => ({
  id,
  name,
  title,
  icon,
  rarity,
  color,
  requirement,
  description,
  avatar: POKER_AVATAR_IMAGES[number] ?? '',
})

const FIRST = status(
  1,
  ['picciotto', 'Fish', 'Новичок за столом', '🐟'],
  ['initiate', 'zinc'],
  { games: 1 },
  'Сядьте за стол — сыграйте первый турнир',
)

/** The ten ranks, the lowest first. */
export const PLAYER_STATUSES: readonly PlayerStatus[] = [
  FIRST,
  status(
    2,
    ['soldato', 'Calling Station', 'Стабильный игрок', '📞'],
    ['initiate', 'stone'],
    { games: 3 },
    'Покажите упорство — сыграйте 3 турнира',
  ),
  status(
    3,
    ['sgarrista', 'Grinder', 'Первый нокаут', '⚙️'],
    ['soldier', 'amber'],
    { wins: 1 },
    'Докажите мастерство — выиграйте турнир',
  ),
  status(
    4,
    ['associato', 'Regular', 'Постоянный игрок', '♠️'],
    ['soldier', 'orange'],
    { games: 5 },
    'Станьте завсегдатаем — 5 турниров',
  ),
  status(
    5,
    ['caporegime', 'Shark', 'Акула покера', '🦈'],
    ['captain', 'blue'],
    { games: 5, rating: 1200 },
    'Silver уровень (1200+ RPS) И 5 игр',
  ),
  status(
    6,
    ['shark', 'High Roller', 'Игрок по-крупному', '💎'],
    ['captain', 'purple'],
    { games: 8, wins: 3 },
    '3 победы И 8 турниров',
  ),
  status(
    7,
    ['kapo', 'Pro', 'Профессионал', '🏆'],
    ['underboss', 'red'],
    { games: 10, wins: 5 },
    '10 турниров И 5 побед',
  ),
  status(
    8,
    ['konsigliere', 'Crusher', 'Доминатор столов', '💪'],
    ['underboss', 'yellow'],
    { games: 10, wins: 5, rating: 1500 },
    'Gold (1500+ RPS) И 10 игр И 5 побед',
  ),
  status(
    9,
    ['don', 'Elite', 'Элитный игрок', '👑'],
    ['boss', 'rose'],
    { games: 15, wins: 8, rating: 1600 },
    '1600+ RPS И 15 турниров И 8 побед',
  ),
  status(
    10,
    ['patriarch', 'Legend', 'Легенда покера', '🌟'],
    ['godfather', 'cyan'],
    { games: 20, wins: 10, rating: 1800 },
    'Diamond (1800+ RPS) И 20 турниров И 10 побед',
  ),
]

/** Of somebody who has not played yet. */
const NEWBIE: PlayerStatus = {
  ...FIRST,
  id: 'outsider',
  name: 'Newbie',
  title: 'Новичок',
  icon: '🃏',
  description: 'Сыграйте первый турнир, чтобы получить статус',
}

export const meetsStatusRequirement = (
  { requirement: { games = 0, wins = 0, rating = 0 } }: PlayerStatus,
  stats: StatusStats,
) => stats.gamesPlayed >= games && stats.wins >= wins && stats.rating >= rating

/** The highest that the figures meet. Lower ones may still be open: a first win counts more than three games. */
export const getEarnedStatus = (stats: StatusStats): PlayerStatus =>
  PLAYER_STATUSES.findLast((one) => meetsStatusRequirement(one, stats)) ?? NEWBIE

interface PlayerFigures {
  games_played: number | null
  wins: number | null
  elo_rating: number | null
}

/** Who has not played yet has the rating that everybody starts with. */
export const statusStatsOf = (player: PlayerFigures): StatusStats => ({
  gamesPlayed: player.games_played ?? 0,
  wins: player.wins ?? 0,
  rating: player.elo_rating ?? STARTING_RATING,
})

/** A rank given by hand goes before the earned one. */
export function resolvePlayerStatus(stats: StatusStats, manualRank: string | null | undefined) {
  const manual = PLAYER_STATUSES.find(({ id }) => id === manualRank)
  return { rank: manual ?? getEarnedStatus(stats), isManual: Boolean(manual) }
}

/** The lowest that the figures don't meet yet; it may lie below the earned one. */
const getNextStatus = (stats: StatusStats): PlayerStatus | undefined =>
  PLAYER_STATUSES.find((one) => !meetsStatusRequirement(one, stats))

/**
 * The ranks that are open to a player. One given by hand opens all below it, and what the figures have earned
 * above it stays open; `count` leaves those out.
 */
export function getUnlockedStatuses(stats: StatusStats, manualRank: string | null) {
  const manual = PLAYER_STATUSES.findIndex(({ id }) => id === manualRank)
  const isOpen = (one: PlayerStatus, index: number) => index <= manual || meetsStatusRequirement(one, stats)
  const open = PLAYER_STATUSES.filter(isOpen)
  return { open, count: manual < 0 ? open.length : manual + 1 }
}

/** The requirements of a rank, each with how far the player is. */
export const getRequirements = ({ requirement }: PlayerStatus, stats: StatusStats) =>
  [
    { label: 'Турниров', value: stats.gamesPlayed, least: requirement.games ?? 0 },
    { label: 'Побед', value: stats.wins, least: requirement.wins ?? 0 },
    { label: 'Рейтинг RPS', value: stats.rating, least: requirement.rating ?? 0 },
  ]
    .filter(({ least }) => least)
    .map((one) => ({ ...one, reached: Math.min(one.value, one.least), isMet: one.value >= one.least }))

/** Ratings are told in bands of this width. */
const BAND = 500

/** How far a rating is in its band, in per cent. */
export const getRatingBand = (rating: number) => ((rating % BAND) / BAND) * 100

/** How far it is to the next one: in per cent, and in words. */
export function getStatusProgress(stats: StatusStats) {
  const current = getEarnedStatus(stats)
  const next = getNextStatus(stats)
  if (!next) return { current, next, progress: 100, details: ['Максимальный ранг достигнут!'] }
  const { games = 0, wins = 0, rating = 0 } = next.requirement
  const steps = [
    { value: stats.gamesPlayed, least: games, text: `${Math.min(stats.gamesPlayed, games)}/${games} игр` },
    { value: stats.wins, least: wins, text: `${Math.min(stats.wins, wins)}/${wins} побед` },
    { value: stats.rating, least: rating, text: `${stats.rating}/${rating} RPS` },
  ].filter(({ least }) => least)
  const reached = steps.reduce((sum, { value, least }) => sum + Math.min(value / least, 1), 0)
  return {
    current,
    next,
    progress: (100 * reached) / steps.length,
    details: steps.map(({ text }) => text),
  }
}
