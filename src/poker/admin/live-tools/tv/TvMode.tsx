/*
 * Collects everything the broadcast needs and chooses between two pictures: TvTableView while the
 * tournament is in play and TvResult otherwise. The status decides this, but QueryState holds
 * either back until the entries are loaded. The views get finished values, with defaults already
 * filled in for missing blinds, level and hand.
 */
import { useFullscreenElement } from '@mantine/hooks'
import { useScreenAwake } from '@/core/device/screen-awake.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { isInPlay, type TournamentStatus } from '../../../tournaments/online-entry.ts'
import { useLevelTime } from '../../../tournaments/play/use-level-time.ts'
import { findPrizes, poolOf } from '../../../tournaments/prizes.ts'
import type { OnlineTournament } from '../../../tournaments/queries.ts'
import { useServerHealth } from '../../monitoring/server/health.ts'
import { useTournamentLiveData } from '../use-tournament-live-data.ts'
import classes from './Tv.module.css'
import { TvResult } from './TvResult.tsx'
import { TvTableView } from './TvTableView.tsx'

/**
 * A status without a text here gives undefined, and then no badge appears and the clock may warn
 * of the level's end.
 */
const RESTS: Partial<Record<TournamentStatus, string>> = { paused: 'Пауза', break: 'Перерыв' }

/** The tournament as a broadcast, also over the whole screen. */
export function TvMode({ tournament }: { tournament: OnlineTournament }) {
  const isPlayed = isInPlay(tournament.status)
  // The game server notes the state of its hands only while its health is asked for.
  useServerHealth(isPlayed ? undefined : false)
  // Doesn't depend on isPlayed, so it is asked for while the result is shown as well.
  useScreenAwake(true)
  // The ref sits on the outermost element, which stays mounted when loading, table view and result
  // replace each other; full screen therefore outlasts the change.
  const { ref, toggle, fullscreen } = useFullscreenElement<HTMLDivElement>()
  const { entries, entrants, recentActions, watched, tables } = useTournamentLiveData(tournament)
  const timeRemaining = useLevelTime(tournament)
  // Without a watched hand the pot is 0 and live is undefined, from which the empty board and 0
  // spectators below follow.
  const { live_table: live, pot = 0 } = watched?.hand ?? {}
  // A watched hand whose live_table is still null counts as 'preflop', so the empty places are
  // drawn for it. 'waiting' and 'showdown' both make isHandInProgress false.
  const phase = watched ? (live?.phase ?? 'preflop') : 'waiting'
  return (
    <div ref={ref} className={classes.tv}>
      <QueryState query={entries} waiting={<WaitingRows count={1} height="30rem" />}>
        {(all) =>
          isPlayed ? (
            <TvTableView
              players={entrants}
              tournamentName={tournament.name}
              prizePool={poolOf(tournament)}
              currentLevel={tournament.current_level ?? 1}
              blinds={{
                small: tournament.small_blind ?? 0,
                big: tournament.big_blind ?? 0,
                ante: tournament.ante ?? 0,
              }}
              timeRemaining={timeRemaining}
              rest={RESTS[tournament.status]}
              spectatorCount={live?.spectators ?? 0}
              pot={pot}
              communityCards={live?.board ?? []}
              payoutPositions={findPrizes(tournament, all.length)}
              isHandInProgress={Boolean(watched) && phase !== 'showdown'}
              currentPhase={phase}
              recentActions={recentActions}
              tableName={tables.length > 1 ? watched?.name : undefined}
              onToggleFullscreen={document.fullscreenEnabled ? toggle : undefined}
              isFullscreen={fullscreen}
            />
          ) : (
            <TvResult tournament={tournament} entries={all} />
          )
        }
      </QueryState>
    </div>
  )
}
