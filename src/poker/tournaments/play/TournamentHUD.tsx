/*
 * Draws a compact bar above the table with level, blinds, time left and the player's stack in big
 * blinds, and a popover with the details. The tournament and its entries are read once at the top,
 * and the standing computed from them is handed to the panel, so bar and panel agree. Once the
 * tournament is over, the bar shrinks to a single button that opens the lobby. The countdown sits
 * in a component of its own, used in both places.
 */
import { ActionIcon, Button } from '@mantine/core'
import { ChevronDown, Clock, ListOrdered, Trophy } from 'lucide-react'
import { useState } from 'react'
import { Popover } from '@/ui/dialogs/Popover.tsx'
import { formatDuration, formatNumber, PLAYERS, plural } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { poolOf } from '../prizes.ts'
import { type OnlineTournament, useOnlineEntries, useOnlineTournament } from '../queries.ts'
import { depthOf, findLevelsToEnter, findStanding } from './standing.ts'
import classes from './TournamentHUD.module.css'
import { useLevelTime } from './use-level-time.ts'

interface TournamentHUDProps {
  tournamentId: string
  /** Null for somebody who only watches. */
  currentPlayerId: string | null
  /** What lies in front of him at this table. */
  stack?: number
  /**
   * Called by the list icon beside the bar, and by the button that replaces the bar after the end.
   */
  onOpenLobby: () => void
}

/**
 * Statuses after which level, blinds and clock are no longer shown.
 */
const OVER = ['completed', 'finished', 'cancelled']

/** The tournament in short, above its table; pressed, it tells the rest. */
export function TournamentHUD({ tournamentId, currentPlayerId, stack, onOpenLobby }: TournamentHUDProps) {
  const { data: tournament } = useOnlineTournament(tournamentId)
  const { data: entries = [] } = useOnlineEntries(tournamentId)
  const [isExpanded, setIsExpanded] = useState(false)
  // Moves the popover to the left side, where it does not cover the buttons under the table.
  const isLow = useScreen('sideways')
  // Both early returns have to stay below the hooks, which React needs to run in the same order on
  // every render.
  if (!tournament) return null
  if (OVER.includes(tournament.status))
    return (
      <div className={classes.hud}>
        <Button size="xs" variant="default" onClick={onOpenLobby}>
          Турнир завершён
        </Button>
      </div>
    )
  // The stack from the table goes in beside the entries, since the table has its own figure for
  // the player's chips. The result's own part may be missing, as for a watcher, and the places
  // that show it check for that.
  const standing = findStanding(entries, currentPlayerId, tournament.big_blind, stack)
  const { own } = standing
  return (
    <div className={classes.hud}>
      <Popover
        opened={isExpanded}
        onChange={setIsExpanded}
        width={300}
        // There the player's buttons are below.
        position={isLow ? 'left-start' : 'bottom'}
        withArrow
      >
        <Popover.Target>
          <button
            type="button"
            className={`figures ${classes.pill}`}
            aria-expanded={isExpanded}
            onClick={() => setIsExpanded(!isExpanded)}
          >
            <span>
              Ур.{tournament.current_level ?? 1}
              <b>{blindsOf(tournament)}</b>
            </span>
            <span className={classes.right}>
              <LevelTime tournament={tournament} />
              {own && <b data-depth={depthOf(own.bigBlinds)}>{formatNumber(own.bigBlinds)}BB</b>}
            </span>
            <ChevronDown size={16} aria-hidden />
          </button>
        </Popover.Target>
        <Popover.Dropdown className={classes.panel}>
          <Panel tournament={tournament} standing={standing} />
        </Popover.Dropdown>
      </Popover>
      <ActionIcon aria-label="Открыть лобби турнира" title="Открыть лобби турнира" onClick={onOpenLobby}>
        <ListOrdered size={20} aria-hidden />
      </ActionIcon>
    </div>
  )
}

/**
 * The part that the tournament and a row of its levels have in common, so one formatter serves the
 * current blinds and the next ones.
 */
interface Blinds {
  small_blind: number | null
  big_blind: number | null
}

const blindsOf = ({ small_blind, big_blind }: Blinds) =>
  `${formatNumber(small_blind)}/${formatNumber(big_blind)}`

/**
 * Seconds left in the level, compared inclusively: 121 has no mark, 120 down to 61 is 'soon', and
 * 60 or less is 'last'.
 */
const SOON = 120
const LAST = 60

function LevelTime({ tournament }: { tournament: OnlineTournament }) {
  const seconds = useLevelTime(tournament)
  // Null means there is no time to show, which differs from 0: zero is still drawn, and marked
  // 'last'.
  if (seconds === null) return null
  // The smaller limit is tested first. With the order turned round, 45 seconds would match SOON
  // and never reach 'last'.
  const urgency = seconds <= LAST ? 'last' : seconds <= SOON ? 'soon' : undefined
  return (
    <time className={classes.time} data-urgency={urgency}>
      {formatDuration(seconds)}
    </time>
  )
}

interface PanelProps {
  tournament: OnlineTournament
  /**
   * Taken from the function's return type, so the panel follows whatever findStanding gives.
   */
  standing: ReturnType<typeof findStanding>
}

function Panel({ tournament, standing }: PanelProps) {
  const { status, current_level, levels, ante } = tournament
  const { own, playersLeft, average, averageInBlinds } = standing
  const level = current_level ?? 1
  // Says that the current row of the structure is a break, and hides the blinds, the player's
  // position and the next level. The 'break' status near the end of the panel is checked
  // separately and only adds a notice.
  const isBreak = levels.some((row) => row.level === level && row.is_break)
  // Found by level number, not by position in the list. On the last level there is no such row and
  // the line is left out.
  const next = levels.find((row) => row.level === level + 1)
  // Any falsy result, 0 included, hides the late registration notice.
  const levelsToEnter = findLevelsToEnter(tournament)
  return (
    <>
      <h2>
        <Trophy size={18} aria-hidden /> <span>{tournament.name}</span>
      </h2>
      <p className={classes.level}>
        {isBreak ? '☕ Перерыв' : `Уровень ${level}`}
        <span>
          <Clock size={16} aria-hidden /> <LevelTime tournament={tournament} />
        </span>
      </p>
      {!isBreak && (
        <>
          <p className={classes.blinds}>
            {blindsOf(tournament)} {ante ? <small>анте {formatNumber(ante)}</small> : null}
          </p>
          {own && (
            <p className={classes.own}>
              Ваша позиция:{' '}
              <b>
                #{own.position}/{playersLeft}
              </b>
              <b data-depth={depthOf(own.bigBlinds)}>{formatNumber(own.bigBlinds)} BB</b>
            </p>
          )}
          {next && (
            <p className={classes.quiet}>
              След: {next.is_break ? 'Перерыв' : blindsOf(next)}
              {!next.is_break && next.ante > 0 && ` анте ${formatNumber(next.ante)}`}
            </p>
          )}
        </>
      )}
      <dl>
        <div>
          <dt>{plural(playersLeft, PLAYERS)}</dt>
          <dd>{playersLeft}</dd>
        </div>
        <div>
          <dt>
            средний <span data-depth={depthOf(averageInBlinds)}>({averageInBlinds}BB)</span>
          </dt>
          <dd>{formatNumber(average)}</dd>
        </div>
        <div>
          <dt>💎 призовой фонд</dt>
          <dd>{formatNumber(poolOf(tournament))}</dd>
        </div>
      </dl>
      {levelsToEnter && <p className={classes.notice}>⏰ Late Reg закрывается через {levelsToEnter} ур.</p>}
      {status === 'break' && <p className={classes.notice}>⏸ ПЕРЕРЫВ</p>}
      {status === 'paused' && <p className={classes.notice}>⏸ ПАУЗА</p>}
      {status === 'final_table' && <p className={classes.notice}>🏆 ФИНАЛЬНЫЙ СТОЛ</p>}
    </>
  )
}
