import type { Database } from '@/core/backend/database.types.ts'

type Row = Database['public']['Functions']['get_play_figures']['Returns'][number]

/** What is counted over some of a player's hands: all of them, the newest hundred, or those in one position. */
export type PlayCounts = { [Key in keyof Row]: NonNullable<Row[Key]> }
type Count = Exclude<keyof PlayCounts, 'part'>

export interface PositionStat {
  position: string
  hands: number
  vpip: number
  pfr: number
}

export type Trend = 'up' | 'down' | 'stable'

/** How somebody plays. All but the hands and the aggression factor are percentages. */
export interface DetailedPlayerStats {
  handsPlayed: number
  vpip: number
  pfr: number
  threeBet: number
  /** Bets and raises for each call, after the flop. */
  af: number
  cbet: number
  foldToCbet: number
  wtsd: number
  wsd: number
  positionStats: PositionStat[]
  vpipTrend: Trend
  pfrTrend: Trend
  afTrend: Trend
}

const POSITIONS = ['BTN', 'MP', 'SB', 'BB']

const ratio = (part = 0, whole = 0) => (whole ? part / whole : 0)
const round = (value: number, digits: number) => Number(value.toFixed(digits))

/** With fewer hands a trend would be chance. */
const HANDS_FOR_TRENDS = 200

/** Whether somebody's newest hands differ from those before them by so much. */
function findTrend(
  all: PlayCounts | undefined,
  newest: PlayCounts | undefined,
  part: Count,
  whole: Count,
  step: number,
): Trend {
  if (!all || !newest || all.hands < HANDS_FOR_TRENDS) return 'stable'
  const change =
    ratio(newest[part], newest[whole]) - ratio(all[part] - newest[part], all[whole] - newest[whole])
  if (Math.abs(change) < step) return 'stable'
  return change > 0 ? 'up' : 'down'
}

export function readPlayFigures(rows: readonly PlayCounts[]): DetailedPlayerStats {
  const find = (part: string) => rows.find((row) => row.part === part)
  const [all, newest] = [find('all'), find('newest')]
  const percent = (part: Count, whole: Count) => round(100 * ratio(all?.[part], all?.[whole]), 1)
  return {
    handsPlayed: all?.hands ?? 0,
    vpip: percent('vpip', 'hands'),
    pfr: percent('pfr', 'hands'),
    threeBet: percent('three_bets', 'three_bet_chances'),
    af: round(ratio(all?.bets, all?.calls), 2),
    cbet: percent('cbets', 'cbet_chances'),
    foldToCbet: percent('cbet_folds', 'cbets_faced'),
    wtsd: percent('showdowns', 'flops'),
    wsd: percent('showdowns_won', 'showdowns'),
    positionStats: POSITIONS.map(find)
      .filter((row) => row !== undefined)
      .map(({ part, hands, vpip, pfr }) => ({
        position: part,
        hands,
        vpip: 100 * ratio(vpip, hands),
        pfr: 100 * ratio(pfr, hands),
      })),
    vpipTrend: findTrend(all, newest, 'vpip', 'hands', 0.05),
    pfrTrend: findTrend(all, newest, 'pfr', 'hands', 0.05),
    afTrend: findTrend(all, newest, 'bets', 'calls', 0.5),
  }
}
