/*
 * Turns each finished health check into alerts that live in the state of the calling component. A
 * check also reads the poker totals again, so one look can raise an alert about stuck hands and
 * one about the server's answer. raiseAlert decides whether a message is new enough to be added.
 */
import { useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { createLogger } from '@/core/logger.ts'
import { usePokerTotals } from '../../queries.ts'
import { type Alert, raiseAlert } from './alerts.ts'
import type { useServerHealth } from './health.ts'

const log = createLogger('GameServer')

const SLOW_MS = 500

/** What each look at the server finds wrong. */
export function useAlerts(health: ReturnType<typeof useServerHealth>) {
  const [alerts, setAlerts] = useState<Alert[]>([])
  const totals = usePokerTotals()
  const { data, error, isFetchedAfterMount } = health
  // The later of the two times moves with each check, even if its result equals the last one, and
  // so sets off the effect.
  const checkedAt = Math.max(health.dataUpdatedAt, health.errorUpdatedAt)

  // biome-ignore lint/correctness/useExhaustiveDependencies: once a check, whatever it found
  useEffect(() => {
    if (!isFetchedAfterMount) return
    const raise = (type: Alert['type'], message: string) =>
      setAlerts((alerts) => raiseAlert(alerts, type, message, backendNow()))
    // A game server that dies in a hand changes nothing that would be told.
    totals.refetch().then(({ data }) => {
      // Zero stuck hands, or no totals at all, raise nothing.
      if (data?.stuck_hands) raise('warning', `${data.stuck_hands} stuck hands detected`)
    })
    if (error) {
      log.warn('VPS health check failed:', error)
      raise('error', 'Не удаётся получить /health через backend proxy')
    } else if (data && data.latencyMs > SLOW_MS) {
      // 500 ms is still quiet, 501 isn't.
      raise('warning', `High latency detected: ${data.latencyMs}ms`)
    }
  }, [checkedAt, isFetchedAfterMount])

  return {
    alerts,
    acknowledge: (id: string) =>
      setAlerts(alerts.map((alert) => (alert.id === id ? { ...alert, isAcknowledged: true } : alert))),
    clear: () => setAlerts([]),
  }
}
