import { useEffect, useMemo, useState } from 'react'
import { backendNow, useBackendTime } from '@/core/backend/backend-time.ts'
import { knownTime } from '@/core/backend/known-time.ts'
import { useBlindLevels } from '../structures/queries.ts'
import { type ClockColumns, endsAt, isRunning, nextSecondAt, secondsLeft } from './clock.ts'
import { clockAt, ZERO_STANDS_MS } from './clock-at.ts'
import { fromBroadcast, parseTimerState } from './engine/messages.ts'
import { isInBreak, UNREAD_LEVELS } from './levels.ts'
import { useTimerBroadcast } from './use-timer-broadcast.ts'

/** A broadcast is believed for this long, or until the record changes. */
const BROADCAST_COUNTS_MS = 10_000

interface Heard {
  clock: ClockColumns
  at: number
  /** The record as it was then. */
  row: ClockColumns
}

type Followed = ClockColumns & { id: string }

/** A row with the level that is played by now, also while nobody keeps its clock. It changes with the level only. */
export function useAsPlayed<Row extends Followed>(row: Row): Row {
  const { data: levels = UNREAD_LEVELS } = useBlindLevels(row.id)
  const [now, setNow] = useState(backendNow)
  const played = useMemo(() => clockAt(row, levels, now - ZERO_STANDS_MS), [row, levels, now])
  useEffect(() => {
    if (levels === UNREAD_LEVELS || !isRunning(played)) return
    const wait = endsAt(played) + ZERO_STANDS_MS - backendNow()
    const look = () => setNow(backendNow())
    // A timer that fires too soon would find the same level, and one that slept comes too late.
    const timer = setTimeout(look, wait + 50)
    const stopWatching = knownTime.watch(look)
    return () => {
      clearTimeout(timer)
      stopWatching()
    }
  }, [played, levels])
  return played
}

/** The clock of a tournament that others run, with the seconds that are left. Its figure changes with theirs. */
export function useFollowedClock(row: Followed) {
  useBackendTime()
  const { data: levels = UNREAD_LEVELS } = useBlindLevels(row.id)
  const [heard, setHeard] = useState<Heard | null>(null)
  const [now, setNow] = useState(backendNow)
  useTimerBroadcast({
    tournamentId: row.id,
    heard(event) {
      const at = backendNow()
      const state = event.type === 'stateHeard' && parseTimerState(event.payload, at)
      if (state) setHeard({ clock: fromBroadcast(state, row), at, row })
    },
  })
  const isFresh = heard?.row === row && Math.abs(now - heard.at) < BROADCAST_COUNTS_MS
  const clock = clockAt(isFresh ? heard.clock : row, levels, now - ZERO_STANDS_MS)
  useEffect(() => {
    const wait = Math.min(1000, nextSecondAt(clock, now) - backendNow())
    const timer = setTimeout(() => setNow(backendNow()), wait)
    return () => clearTimeout(timer)
  }, [clock, now])
  return { ...clock, left: secondsLeft(clock, now), isBreak: isInBreak(levels, clock) }
}
