import { useEffect, useEffectEvent } from 'react'
import { openTimerChannel, type TimerChannelEvent } from './engine/timer-channel.ts'

interface TimerBroadcast {
  /** Without one nothing is opened. */
  tournamentId: string | undefined
  heard(event: TimerChannelEvent): void
}

/** Hears a tournament's clock, for screens that show it and never control it. */
export function useTimerBroadcast({ tournamentId, heard }: TimerBroadcast) {
  const tell = useEffectEvent(heard)
  useEffect(() => {
    if (!tournamentId) return
    return openTimerChannel(tournamentId, (event) => tell(event)).close
  }, [tournamentId])
}
