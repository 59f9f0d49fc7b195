import { useEffect, useMemo, useRef, useState } from 'react'
import { useBackendTime } from '@/core/backend/backend-time.ts'
import { useScreenAwake } from '@/core/device/screen-awake.ts'
import { useBlindLevels } from '../structures/queries.ts'
import type { OwnWarning } from './announcements.ts'
import type { ClockRow } from './clock.ts'
import type { Announcement, ClockState } from './engine/clock-state.ts'
import { type RunningClock, runTournamentClock } from './engine/tournament-clock.ts'
import type { ClockScreen } from './screens.ts'
import { useClock, type Watched } from './use-clock.ts'

interface TournamentClockUse {
  tournament: (ClockRow & { id: string }) | undefined
  screen: ClockScreen
  /** Moments of this person's own at which a warning is due. */
  ownWarnings?: readonly OwnWarning[]
  /** What the clock has to say aloud. */
  onAnnounce?: (announcement: Announcement) => void
}

/**
 * The clock of a tournament that this screen runs; null until it is open. It ticks without drawing the
 * screen anew: whatever shows a part of it asks for that part by `useClock`.
 */
export function useTournamentClock(use: TournamentClockUse): RunningClock | null {
  const { tournament, screen } = use
  const time = useBackendTime()
  const [opened, setOpened] = useState<RunningClock | null>(null)
  const tournamentId = tournament?.id
  const structure = useBlindLevels(tournamentId)
  const levels = structure.data
  const latest = useRef({ ...use, levels })
  latest.current = { ...use, levels }
  // Nobody may stop a clock that shows a level long gone. Without a connection there may be no structure to wait for.
  const isStructureKnown = structure.isFetched || structure.isPaused
  const clock = opened?.tournamentId === tournamentId ? opened : null

  useEffect(() => {
    const { tournament: row, levels } = latest.current
    if (!time || !tournamentId || !row || !isStructureKnown) return
    const running = runTournamentClock({
      tournamentId,
      row,
      levels,
      screen,
      ownWarnings: () => latest.current.ownWarnings,
      onAnnounce: (announcement) => latest.current.onAnnounce?.(announcement),
    })
    setOpened(running)
    return () => {
      running.close()
      setOpened(null)
    }
  }, [time, tournamentId, screen, isStructureKnown])

  useEffect(() => {
    if (levels) clock?.dispatch({ type: 'levels', levels })
  }, [clock, levels])

  // A follower too: only a device that is awake can take over.
  useScreenAwake(clock !== null)
  return clock
}

const NO_CLOCK = { getState: () => undefined, watch: () => () => {} }

/** A tournament as its clock stands now. The list that it was taken from hears of a new level a moment later. */
export function useTournamentNow<T extends ClockRow>(
  tournament: T | undefined,
  clock: RunningClock | null,
): T | undefined {
  const running: Watched<ClockState | undefined> = clock ?? NO_CLOCK
  const status = useClock(running, (state) => state?.shown.status)
  const current_level = useClock(running, (state) => state?.shown.current_level)
  const current_small_blind = useClock(running, (state) => state?.shown.current_small_blind)
  const current_big_blind = useClock(running, (state) => state?.shown.current_big_blind)
  const level_left = useClock(running, (state) => state?.shown.level_left ?? null)
  return useMemo(
    () =>
      tournament && status
        ? { ...tournament, status, current_level, current_small_blind, current_big_blind, level_left }
        : tournament,
    [tournament, status, current_level, current_small_blind, current_big_blind, level_left],
  )
}
