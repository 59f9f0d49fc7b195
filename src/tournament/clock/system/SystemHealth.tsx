/*
 * Probes the backend with two small requests every ten seconds and shows the outcome as four
 * badges, each naming its trouble when its check fails.
 */
import { Badge, Group } from '@mantine/core'
import { useInViewport } from '@mantine/hooks'
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { realtimeClient } from '@/core/reading/realtime-client.ts'

const CHECK_EVERY_MS = 10_000
const TIME_LIMIT_MS = 5000
const SLOW_MS = 1000

async function checkSystem() {
  // Both requests share one limit. It is shorter than the interval between checks, so a hanging
  // request ends before the next round.
  const limit = AbortSignal.timeout(TIME_LIMIT_MS)
  const askedAt = performance.now()
  const [time, results] = await Promise.all([
    backendClient.rpc('get_backend_time').abortSignal(limit),
    backendClient.from('game_results').select('elo_change').limit(1).abortSignal(limit),
  ])
  // Measured once both have answered, so the slower one decides.
  const isQuick = performance.now() - askedAt < SLOW_MS
  return [
    { label: 'БД', trouble: 'не отвечает', isWell: !time.error },
    { label: 'Real-time', trouble: 'нет связи', isWell: realtimeClient.isConnected() },
    { label: 'RPS', trouble: 'не читается', isWell: !results.error },
    { label: 'Перф.', trouble: 'медленно', isWell: isQuick },
  ]
}

/** Whether what the director relies on answers from where he stands. Asked only while he can see it. */
export function SystemHealth() {
  const { ref, inViewport } = useInViewport()
  // The 'always' network mode keeps the check running while the browser is offline; otherwise it
  // would pause and the last badges would stay.
  const { data: marks = [] } = useQuery({
    queryKey: ['system-health'],
    queryFn: checkSystem,
    enabled: inViewport,
    networkMode: 'always',
    refetchInterval: CHECK_EVERY_MS,
    refetchOnReconnect: 'always',
  })
  // The group is drawn even without marks, because its ref is what tells that the screen is in
  // view and so starts the first check.
  return (
    <Group ref={ref} gap="sm" mt="sm" mih="1.625rem">
      {marks.map(({ label, trouble, isWell }) => (
        <Badge key={label} variant="dot" size="lg" tt="none" color={isWell ? 'live' : 'danger'}>
          {isWell ? label : `${label}: ${trouble}`}
        </Badge>
      ))}
    </Group>
  )
}
