import { useQuery } from '@tanstack/react-query'
import { callFunction } from '@/core/backend/call-function.ts'
import { GAME_SERVER_URL } from '@/core/site/settings.ts'

export const GAME_SERVER_HOST = GAME_SERVER_URL ? new URL(GAME_SERVER_URL).host : location.host

/** The game server's own report. */
interface ServerHealth {
  version?: string
  /** In seconds. */
  uptime?: number
  activeTables?: number
  connectedPlayers?: number
  activeHands?: number
  handsPerMinute?: number
  /** In per cent. */
  memoryUsage?: number
  cpuUsage?: number
}

/** For screens that are about the server itself. */
export const HEALTH_POLL_INTERVAL_MS = 5000

async function readHealth() {
  const asked = performance.now()
  const reply = await callFunction<{ ok: boolean; health?: ServerHealth }>('vps-health', {})
  if (!reply.ok || !reply.health) throw new Error('Health proxy returned not ok')
  return { ...reply.health, latencyMs: Math.round(performance.now() - asked) }
}

/**
 * Whether the game server answers (`isSuccess`), and how it is or last was. For a minute after each
 * question the server notes the state of all running hands, which the console's screens then read.
 */
export const useServerHealth = (pollMs: number | false = 20_000) =>
  useQuery({
    queryKey: ['game server health'],
    queryFn: readHealth,
    refetchInterval: pollMs,
    retry: false,
    // Without a connection nobody answers either.
    networkMode: 'always',
    // An old answer says nothing about the server now.
    gcTime: HEALTH_POLL_INTERVAL_MS,
    meta: { isMomentary: true },
  })
