/*
 * Lays out the whole broadcast screen and works out the figures that depend on all players: place,
 * big blinds, share and ICM value. These are computed from the full list, and only then is it cut
 * to the lines that fit. The same cut list feeds the leader board and the ticker, so both agree.
 * The component's only state is the two switches for cards and statistics.
 */
import { Maximize, Minimize, Users } from 'lucide-react'
import { useState } from 'react'
import { sum } from '@/core/sum.ts'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import { estimateIcm } from '../../../tournaments/deal/icm.ts'
import type { Prize } from '../../../tournaments/prizes.ts'
import { findAverage, type LiveEntrant } from '../live-data.ts'
import { phaseLabel } from './phases.ts'
import classes from './Tv.module.css'
import { TvHand, type TvHandProps } from './TvHand.tsx'
import { TvPlayerTile } from './TvPlayerTile.tsx'
import { TvPrizes } from './TvPrizes.tsx'
import { TvTicker } from './TvTicker.tsx'

/**
 * Extends the props of TvHand because the whole object is spread into it below.
 */
interface TvTableViewProps extends TvHandProps {
  /** All who are still in, the largest stack first. */
  players: readonly LiveEntrant[]
  tournamentName: string
  prizePool: number
  currentLevel: number
  /**
   * big may be 0 when the tournament has no blinds set, so it can't be divided by unchecked.
   */
  blinds: { small: number; big: number; ante: number }
  /** In seconds; null for a level that has no end. */
  timeRemaining: number | null
  /** Why nobody plays. */
  rest?: string
  spectatorCount: number
  /**
   * Their amounts feed the ICM estimate, and the list itself goes to TvPrizes.
   */
  payoutPositions: readonly Prize[]
  /** Missing where the browser can't fill the screen. */
  onToggleFullscreen?: () => void
  isFullscreen: boolean
}

/** As many as a television shows large enough to be read from the back of the hall. */
const SHOWN_PLAYERS = 9
/** Up to so many players are drawn in larger lines. */
const FEW = 4
/**
 * The clock is marked from 59 seconds down, and not during a break or pause.
 */
const LAST_SECONDS = 60

/** The picture for a television or a stream. */
export function TvTableView(props: TvTableViewProps) {
  const { players, blinds, timeRemaining, payoutPositions, isFullscreen, rest } = props
  const [showCards, setShowCards] = useState(true)
  // Switches the share bars and the average stack; the ICM figures stay.
  const [showStats, setShowStats] = useState(true)

  const stacks = players.map(({ chips }) => chips)
  // Takes every stack, not just the nine shown, because a player's ICM value depends on all the
  // others. The results are read back by index, so stacks must keep the order of players.
  const values = estimateIcm(
    stacks,
    payoutPositions.map(({ amount }) => amount),
  )
  // The 1 avoids dividing by zero when nobody has chips; each share is then 0.
  const all = sum(stacks) || 1
  // 1250 chips at a big blind of 100 are 12.5 and read 13. With a big blind of 0 the chips are
  // divided by 1 and come out unchanged.
  const inBlinds = (chips: number) => Math.round(chips / (blinds.big || 1))
  // The place is simply the index plus one, which holds only because players arrive sorted by
  // chips; equal stacks still get different places. A stack of 3000 among 12000 chips has a share
  // of 25.
  const shown = players.slice(0, SHOWN_PLAYERS).map((player, index) => ({
    ...player,
    place: index + 1,
    bigBlinds: inBlinds(player.chips),
    share: (100 * player.chips) / all,
    icm: values[index] ?? 0,
  }))
  // Taken over everybody still in, but empty stacks don't count in the divisor: 3000, 1000 and 0
  // give 4000 / 2 = 2000.
  const average = findAverage(players)

  return (
    <div className={classes.screen}>
      <header className={classes.header}>
        <h2>FINAL TABLE</h2>
        <span className={classes.live}>● LIVE</span>
        {props.isHandInProgress && <span className={classes.badge}>{phaseLabel(props.currentPhase)}</span>}
        <span className={classes.spectators} title="Зрители">
          <Users aria-label="Зрители" /> {props.spectatorCount}
        </span>
        <button type="button" aria-pressed={showCards} onClick={() => setShowCards(!showCards)}>
          {showCards ? '🂠' : '🂡'} Cards
        </button>
        <button type="button" aria-pressed={showStats} onClick={() => setShowStats(!showStats)}>
          Stats
        </button>
        {props.onToggleFullscreen && (
          <button
            type="button"
            aria-label={isFullscreen ? 'Выйти из полного экрана' : 'На весь экран'}
            onClick={props.onToggleFullscreen}
          >
            {isFullscreen ? <Minimize /> : <Maximize />}
          </button>
        )}
      </header>
      <div className={classes.info}>
        <p className={classes.title}>
          <b>{props.tournamentName}</b>
          <span>{formatNumber(props.prizePool)} 💎</span>
        </p>
        {timeRemaining !== null && (
          <time
            className={`display ${classes.time}`}
            data-ending={(timeRemaining < LAST_SECONDS && !rest) || undefined}
          >
            {formatDuration(timeRemaining)}
          </time>
        )}
        {rest && <span className={classes.badge}>{rest}</span>}
        <span>Уровень {props.currentLevel}</span>
        <span>
          Блайнды: {formatNumber(blinds.small)}/{formatNumber(blinds.big)}
        </span>
        {blinds.ante > 0 && <span>Анте: {formatNumber(blinds.ante)}</span>}
      </div>
      <div className={classes.columns}>
        <section className={classes.leaders}>
          <h3>Chip Leader Board</h3>
          <ol data-few={shown.length <= FEW || undefined}>
            {shown.map((player) => (
              <TvPlayerTile
                key={player.player_id}
                player={player}
                showCards={showCards}
                showShare={showStats}
              />
            ))}
          </ol>
        </section>
        <div className={classes.middle}>
          <TvHand {...props} />
          {showStats && (
            <p className={classes.average}>
              Средний стек: <b>{formatNumber(average)}</b> ({inBlinds(average)} BB)
            </p>
          )}
        </div>
        <TvPrizes payoutPositions={payoutPositions} playersRemaining={players.length} />
      </div>
      <TvTicker players={shown} />
    </div>
  )
}
