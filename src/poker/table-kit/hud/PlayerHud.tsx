/*
 * Draws the summary of one player's statistics: type and sample size on top, a grid of figures, an
 * optional table by position and a line of advice. The statistics arrive ready in one prop. The
 * type, its colour and the advice come from one classifier result, so they cannot disagree, while
 * the figures get their colours from separate bounds. The only state is whether the position table
 * is open.
 */
import { Collapse, Tooltip, UnstyledButton } from '@mantine/core'
import {
  ChartNoAxesColumn,
  ChevronRight,
  CircleHelp,
  Crosshair,
  Fish,
  Flame,
  type LucideIcon,
  Mountain,
  PhoneCall,
  TrendingDown,
  TrendingUp,
  UserRound,
  Zap,
} from 'lucide-react'
import { useState } from 'react'
import { counted } from '@/ui/text/format.ts'
import classes from './Hud.module.css'
import type { DetailedPlayerStats, PositionStat, Trend } from './play-figures.ts'
import {
  type HudColour,
  hudStatColor,
  type PlayerType,
  playerTypeClassifier,
  sampleColour,
} from './play-style.ts'

/**
 * Keyed by the whole PlayerType union, so a new type does not compile until it has an icon here.
 */
const ICONS: Record<PlayerType, LucideIcon> = {
  Unknown: CircleHelp,
  Fish,
  Maniac: Flame,
  LAG: Zap,
  TAG: Crosshair,
  Rock: Mountain,
  Station: PhoneCall,
  Regular: UserRound,
}

interface HudStatCellProps {
  label: string
  value: string
  colour: HudColour
  /**
   * Left out for figures without a trend; like 'stable', that draws no arrow.
   */
  trend?: Trend
  tooltip: string
}

/**
 * An arrow's green or red tells only its direction, while the value keeps the colour of its own
 * bounds.
 */
function HudStatCell({ label, value, colour, trend, tooltip }: HudStatCellProps) {
  return (
    <Tooltip label={tooltip}>
      <div>
        <dt>{label}</dt>
        <dd data-colour={colour}>
          {value}
          {trend === 'up' && <TrendingUp size={12} data-colour="green" aria-label="растёт" />}
          {trend === 'down' && <TrendingDown size={12} data-colour="red" aria-label="падает" />}
        </dd>
      </div>
    </Tooltip>
  )
}

/**
 * Shares arrive unrounded and are coloured before rounding. A VPIP of 35.4 therefore reads 35% yet
 * is green, because it lies above the bound of 35.
 */
function HudPositionRow({ position, vpip, pfr, hands }: PositionStat) {
  return (
    <tr>
      <td>{position}</td>
      <td data-colour={hudStatColor('vpip', vpip)}>{Math.round(vpip)}%</td>
      <td data-colour={hudStatColor('pfr', pfr)}>{Math.round(pfr)}%</td>
      <td>{hands}</td>
    </tr>
  )
}

/** How somebody plays, at a glance, and what to do about it. */
export function PlayerHud({ stats }: { stats: DetailedPlayerStats }) {
  const [isOpen, setIsOpen] = useState(false)
  const { handsPlayed, positionStats } = stats
  // The classifier falls back to Regular, so there is a type to look up an icon for even when no
  // rule fits.
  const { type, colour, description } = playerTypeClassifier(stats)
  const Icon = ICONS[type]
  // Takes text and colour from the same figure, ready to be spread into a cell. A VPIP of 40 gives
  // "40%" and green. The aggression factor is no percentage and is passed by hand, as is the fold
  // to continuation bets, which has a fixed colour.
  const percent = (stat: 'vpip' | 'pfr' | 'threeBet' | 'cbet' | 'wtsd' | 'wsd') => ({
    value: `${stats[stat]}%`,
    colour: hudStatColor(stat, stats[stat]),
  })
  return (
    <div className={`${classes.hud} figures`}>
      <div className={classes.head}>
        <b data-colour={colour}>
          <Icon size={14} aria-hidden />
          {type}
        </b>
        <span data-colour={sampleColour(handsPlayed)}>
          {counted(handsPlayed, ['рука', 'руки', 'рук'])}
          <ChartNoAxesColumn size={14} aria-hidden />
        </span>
      </div>
      <dl className={classes.cells}>
        <HudStatCell
          label="VPIP"
          {...percent('vpip')}
          trend={stats.vpipTrend}
          tooltip="Voluntarily Put $ In Pot"
        />
        <HudStatCell label="PFR" {...percent('pfr')} trend={stats.pfrTrend} tooltip="Pre-Flop Raise %" />
        <HudStatCell label="3B" {...percent('threeBet')} tooltip="3-Bet %" />
        <HudStatCell
          label="AF"
          value={stats.af.toFixed(1)}
          colour={hudStatColor('af', stats.af)}
          trend={stats.afTrend}
          tooltip="Aggression Factor"
        />
        <HudStatCell label="C-Bet" {...percent('cbet')} tooltip="Continuation Bet %" />
        <HudStatCell
          label="F2CB"
          value={`${stats.foldToCbet}%`}
          colour="light-grey"
          tooltip="Fold to C-Bet %"
        />
        <HudStatCell label="WTSD" {...percent('wtsd')} tooltip="Went to Showdown %" />
        <HudStatCell label="W$SD" {...percent('wsd')} tooltip="Won $ at Showdown %" />
      </dl>
      {positionStats.length > 0 && (
        <div className={classes.positions}>
          <UnstyledButton aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
            <ChevronRight size={14} aria-hidden />
            По позициям
          </UnstyledButton>
          <Collapse expanded={isOpen} transitionDuration={150}>
            <table>
              <thead>
                <tr>
                  <th>Pos</th>
                  <th>VPIP</th>
                  <th>PFR</th>
                  <th>#</th>
                </tr>
              </thead>
              <tbody>
                {positionStats.map((stat) => (
                  <HudPositionRow key={stat.position} {...stat} />
                ))}
              </tbody>
            </table>
          </Collapse>
        </div>
      )}
      <div className={classes.advice}>{description}</div>
    </div>
  )
}
