/*
 * Judges how somebody plays from four figures, and reckons his win rate from his totals.
 * `findPlayerLeaks` runs the figures through a table of rules, and `scoreOf` turns the number of
 * leaks found into a score; the style is worked out apart from them, with limits of its own. All
 * of it is pure calculation, without reading or state.
 */
import type { DetailedPlayerStats } from '../../table-kit/hud/play-figures.ts'
import type { PokerPlayer } from '../players.ts'

type PlayStats = Pick<DetailedPlayerStats, 'vpip' | 'pfr' | 'af' | 'wtsd'>

interface PlayerLeak {
  category: string
  severity: 'critical' | 'warning' | 'info'
  description: string
  recommendation: string
}

/**
 * Each rule is tested by itself, and the leaks come out in this order. The two Preflop rules
 * exclude each other, so at most four hold at once. The limits are strict: a vpip of 35 or 15 is
 * no leak.
 */
const LEAKS: readonly (PlayerLeak & { holds: (stats: PlayStats) => boolean })[] = [
  {
    holds: ({ vpip }) => vpip > 35,
    category: 'Preflop',
    severity: 'warning',
    description: 'VPIP too high - playing too many hands',
    recommendation: 'Tighten your starting hand range, especially from early positions',
  },
  {
    holds: ({ vpip }) => vpip < 15,
    category: 'Preflop',
    severity: 'info',
    description: 'VPIP very low - playing very tight',
    recommendation: 'Consider widening your range in late position',
  },
  {
    // With a pfr of 0 this rule stays silent however wide the gap is. Otherwise vpip 35 and pfr 25
    // differ by exactly 10 and pass, while 36 and 25 do not.
    holds: ({ vpip, pfr }) => pfr > 0 && vpip - pfr > 10,
    category: 'Aggression',
    severity: 'warning',
    description: 'Too passive preflop - calling too much instead of raising',
    recommendation: 'Raise more when entering pots instead of limping/calling',
  },
  {
    holds: ({ af }) => af < 1.5,
    category: 'Postflop',
    severity: 'warning',
    description: 'Low aggression factor - too passive postflop',
    recommendation: 'Bet and raise more with strong hands and good bluffs',
  },
  {
    holds: ({ wtsd }) => wtsd > 35,
    category: 'Showdown',
    severity: 'critical',
    description: 'Going to showdown too often - calling stations tendency',
    recommendation: 'Fold more marginal hands on later streets when facing aggression',
  },
]

/**
 * The entries found still carry `holds`, which the return type hides. Their number goes to
 * `scoreOf`: none gives 85, one 70, two 55, and three or more 40.
 */
export const findPlayerLeaks = (stats: PlayStats): readonly PlayerLeak[] =>
  LEAKS.filter(({ holds }) => holds(stats))

/** Of 100. */
export const scoreOf = (leaks: number) => Math.max(40, 85 - 15 * leaks)

/**
 * From 20 to 30 vpip, and from 1.5 to 2 af, no word is added, so the list may be empty. Loose
 * begins above 30, earlier than the leak above 35.
 */
export const playStyleOf = ({ vpip, af }: PlayStats) => [
  ...(vpip > 30 ? ['Loose'] : []),
  ...(vpip < 20 ? ['Tight'] : []),
  ...(af > 2 ? ['Aggressive'] : []),
  ...(af < 1.5 ? ['Passive'] : []),
]

export type Played = Pick<PokerPlayer, 'total_won' | 'total_lost' | 'hands_played' | 'blinds_won'>

/** What somebody has won in all, and how many big blinds in a hundred hands. */
export const winRateOf = ({ total_won, total_lost, hands_played, blinds_won }: Played) => ({
  profit: total_won - total_lost,
  bbPer100: hands_played > 0 ? (Number(blinds_won) / hands_played) * 100 : 0,
})

/** How far the bar is filled, in per cent: from ten lost to ten won. */
export const fillOf = (bbPer100: number) => Math.min(100, Math.max(0, (bbPer100 + 10) * 5))
