import type { DetailedPlayerStats } from './play-figures.ts'

export type HudColour =
  'green' | 'blue' | 'white' | 'yellow' | 'orange' | 'red' | 'purple' | 'grey' | 'light-grey'

export type PlayerType = 'Unknown' | 'Fish' | 'Maniac' | 'LAG' | 'TAG' | 'Rock' | 'Station' | 'Regular'

interface TypeRule {
  type: PlayerType
  colour: HudColour
  description: string
  fits: (stats: DetailedPlayerStats, gap: number) => boolean
}

/** The first that fits. The gap is how often somebody enters a pot without raising. */
const TYPES: readonly TypeRule[] = [
  {
    type: 'Unknown',
    colour: 'grey',
    description: 'Недостаточно данных',
    fits: ({ handsPlayed }) => handsPlayed < 20,
  },
  {
    type: 'Fish',
    colour: 'green',
    description: 'Лузовый пассивный — эксплуатируй!',
    fits: ({ vpip }, gap) => vpip > 40 && gap > 15,
  },
  {
    type: 'Maniac',
    colour: 'red',
    description: 'Гиперагрессор — ловушки работают',
    fits: ({ vpip, af }) => vpip > 45 && af > 3,
  },
  {
    type: 'LAG',
    colour: 'orange',
    description: 'Лузово-агрессивный',
    fits: ({ vpip, pfr }, gap) => vpip > 28 && pfr > 20 && gap < 10,
  },
  {
    type: 'TAG',
    colour: 'purple',
    description: 'Тайтово-агрессивный регуляр',
    fits: ({ vpip, pfr }) => vpip >= 18 && vpip <= 26 && pfr >= 14 && pfr <= 22,
  },
  {
    type: 'Rock',
    colour: 'blue',
    description: 'Очень тайтовый — фолдит много',
    fits: ({ vpip, pfr }) => vpip < 16 && pfr < 12,
  },
  {
    type: 'Station',
    colour: 'yellow',
    description: 'Колл-стейшн — вэлью без блефа',
    fits: ({ vpip, af }, gap) => vpip > 30 && gap > 12 && af < 1.5,
  },
]

const REGULAR: TypeRule = {
  type: 'Regular',
  colour: 'light-grey',
  description: 'Стандартный игрок',
  fits: () => true,
}

/** What kind of player somebody is, and what to do about it. */
export const playerTypeClassifier = (stats: DetailedPlayerStats) =>
  TYPES.find(({ fits }) => fits(stats, stats.vpip - stats.pfr)) ?? REGULAR

interface Bounds {
  /** Above the one and below the other the player makes a mistake that can be used against him. */
  high: [number, HudColour]
  low: [number, HudColour]
  /** The range of good players; outside of it the figure is yellow. */
  usual?: [from: number, to: number]
}

const STATS: Record<string, Bounds> = {
  vpip: { high: [35, 'green'], low: [15, 'blue'], usual: [18, 26] },
  pfr: { high: [25, 'orange'], low: [10, 'blue'], usual: [14, 22] },
  af: { high: [4, 'red'], low: [1.5, 'blue'], usual: [2, 3.5] },
  threeBet: { high: [12, 'orange'], low: [4, 'blue'] },
  cbet: { high: [75, 'orange'], low: [50, 'blue'] },
  wtsd: { high: [35, 'yellow'], low: [20, 'blue'] },
  wsd: { high: [55, 'green'], low: [45, 'red'] },
}

export function hudStatColor(stat: string, value: number): HudColour {
  const bounds = STATS[stat]
  if (!bounds) return 'white'
  const { high, low, usual } = bounds
  if (value > high[0]) return high[1]
  if (value < low[0]) return low[1]
  return !usual || (value >= usual[0] && value <= usual[1]) ? 'white' : 'yellow'
}

/** How far the figures can be trusted. */
export function sampleColour(hands: number): HudColour {
  if (hands < 50) return 'red'
  return hands < 200 ? 'yellow' : 'green'
}
