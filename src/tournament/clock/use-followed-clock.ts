import { useEffect, useState } from 'react'
import { backendNow, useBackendTime } from '@/core/backend/backend-time.ts'
import { type ClockColumns, nextSecondAt, secondsLeft } from './clock.ts'
import { fromBroadcast, parseTimerState } from './engine/messages.ts'
import { CLUB_SCREEN } from './screens.ts'
import { useTimerBroadcast } from './use-timer-broadcast.ts'

/** A broadcast is believed for this long, or until the record changes. */
const BROADCAST_COUNTS_MS = 10_000

interface Heard {
  clock: ClockColumns
  at: number
  /** The record as it was then. */
  row: ClockColumns
}

/** The clock of a tournament that others run, with the seconds that are left. Its figure changes with theirs. */
export function useFollowedClock(row: ClockColumns & { id: string }) {
  useBackendTime()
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
  const isFresh = heard?.row === row && now - heard.at < BROADCAST_COUNTS_MS
  const clock = isFresh ? heard.clock : row
  useEffect(() => {
    const wait = Math.min(1000, nextSecondAt(clock, now) - backendNow())
    const timer = setTimeout(() => setNow(backendNow()), wait)
    return () => clearTimeout(timer)
  }, [clock, now])
  return { ...clock, left: secondsLeft(clock, now, CLUB_SCREEN.defaultLength) }
}
