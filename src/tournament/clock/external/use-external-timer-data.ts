import { useEffect, useEffectEvent, useState } from 'react'
import { useBackendTime } from '@/core/backend/backend-time.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { useTournament } from '../../record/queries.ts'
import { useEntries } from '../../seating/queries.ts'
import { useBlindLevels } from '../../structures/queries.ts'
import { UNREAD_LEVELS } from '../levels.ts'
import { countTournament, EXTERNAL_TIMER_COUNTING } from '../statistics.ts'
import { useTimerBroadcast } from '../use-timer-broadcast.ts'
import { type ExternalTimer, runExternalTimer } from './external-timer.ts'

/** The whole hall plays by this screen, also while nothing is told to it live. */
const POLL_MS = 1000

export type Counts = ReturnType<typeof countTournament>

/**
 * All that a screen in the hall shows of a tournament. The timer is null until it runs; it ticks without
 * drawing the screen anew, and whatever shows a part of it asks for that part by `useClock`.
 */
export function useExternalTimerData(tournamentId: string) {
  const time = useBackendTime()
  const { data: tournament, isError } = useTournament(tournamentId, POLL_MS)
  const { data: levels = UNREAD_LEVELS, isPending: areLevelsPending } = useBlindLevels(tournamentId)
  const { data: entries } = useEntries(tournamentId)
  const pointsPerRouble = usePointsPerRouble(tournament)
  const [timer, setTimer] = useState<ExternalTimer | null>(null)

  const open = useEffectEvent(
    (tournamentId: string) => tournament && runExternalTimer({ tournamentId, row: tournament, levels }),
  )
  const isReady = Boolean(tournament) && !areLevelsPending

  useEffect(() => {
    const opened = time && isReady && open(tournamentId)
    if (!opened) return
    setTimer(opened)
    return () => {
      opened.close()
      setTimer(null)
    }
  }, [time, isReady, tournamentId])

  useEffect(() => timer?.dispatch({ type: 'levels', levels }), [timer, levels])
  useEffect(() => {
    if (tournament) timer?.dispatch({ type: 'row', row: tournament })
  }, [timer, tournament])

  useTimerBroadcast({
    tournamentId,
    heard(event) {
      if (event.type === 'stateHeard') timer?.dispatch({ type: 'stateHeard', payload: event.payload })
    },
  })

  return {
    timer,
    /** Null when there is none by this id. */
    tournament,
    entries,
    /** Undefined until the entries are read. */
    counts:
      tournament && entries
        ? countTournament(tournament, entries, EXTERNAL_TIMER_COUNTING, pointsPerRouble)
        : undefined,
    isUnanswered: isError,
  }
}
