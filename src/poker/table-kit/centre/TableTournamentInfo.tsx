/*
 * Renders level, blinds, ante, time and players from its props alone. It runs no clock, so the
 * time moves only when the parent passes a new value. Ante, time and players are left out when
 * they are zero.
 */
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import classes from './Centre.module.css'

interface TableTournamentInfoProps {
  currentLevel: number
  smallBlind: number
  bigBlind: number
  ante: number
  /** Seconds; nothing is said without any. */
  timeToNextLevel: number
  remainingPlayers: number
  totalPlayers: number
}

/**
 * In seconds: at 60 the time is marked with data-last, at 61 it is not. The attribute has to
 * become undefined, since React would write false out as text.
 */
const LAST = 60

/** How the tournament stands, in one line below the board. */
export const TableTournamentInfo = (props: TableTournamentInfoProps) => {
  const { currentLevel, smallBlind, bigBlind, ante, timeToNextLevel, remainingPlayers, totalPlayers } = props
  return (
    <div className={classes.tournament}>
      <b title="Уровень">{currentLevel}</b>
      <span>
        {formatNumber(smallBlind)}/{formatNumber(bigBlind)}
        {ante > 0 && <small>ante {ante}</small>}
      </span>
      {timeToNextLevel > 0 && (
        <time data-last={timeToNextLevel <= LAST || undefined}>{formatDuration(timeToNextLevel)}</time>
      )}
      {totalPlayers > 0 && (
        <span>
          👤 {remainingPlayers}/{totalPlayers}
        </span>
      )}
    </div>
  )
}
