import { useNow } from '@/core/device/use-now.ts'
import { startFacts } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { HOUR_MS } from '../start-time.ts'

interface StartTimeProps {
  tournament: ListedTournament
  /** In the last hour by seconds. */
  isExact?: boolean
}

const MINUTE_MS = 60_000

/** When it starts and how long it is until then; each second redraws nothing but this line. */
export function StartTime({ tournament, isExact }: StartTimeProps) {
  const left = Date.parse(tournament.start_time) - useNow()
  const isClose = isExact && left > -MINUTE_MS && left < HOUR_MS + MINUTE_MS
  const now = useNow(isClose ? 'second' : 'minute')
  return startFacts(tournament, now, isExact ? 'seconds' : 'letter')
    .filter(Boolean)
    .join(' · ')
}
