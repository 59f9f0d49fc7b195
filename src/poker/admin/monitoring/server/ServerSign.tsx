/*
 * Turns the health query into a badge: grey while there is neither answer nor error, then online
 * or offline; `pollMs` is handed on, and `false` replaces the default interval.
 */
import { Badge } from '@mantine/core'
import { Wifi, WifiOff } from 'lucide-react'
import { HEALTH_POLL_INTERVAL_MS, useServerHealth } from './health.ts'

/** Whether the game server answers. */
export function ServerSign({ pollMs = HEALTH_POLL_INTERVAL_MS }: { pollMs?: number | false }) {
  const { isSuccess: isOnline, isError } = useServerHealth(pollMs)
  if (!isOnline && !isError) return <Badge color="gray">…</Badge>
  const Icon = isOnline ? Wifi : WifiOff
  return (
    <Badge color={isOnline ? 'live' : 'danger'} leftSection={<Icon size={14} aria-hidden />}>
      {isOnline ? 'Online' : 'Offline'}
    </Badge>
  )
}
