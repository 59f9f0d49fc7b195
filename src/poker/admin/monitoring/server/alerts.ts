import { randomId } from '@/core/random-id.ts'

export interface Alert {
  id: string
  type: 'error' | 'warning'
  message: string
  at: number
  isAcknowledged: boolean
}

const QUIET_MS = 30_000
const MOST_ALERTS = 100

/** The newest first. What was said a moment ago isn't said again. */
export function raiseAlert(alerts: Alert[], type: Alert['type'], message: string, at: number): Alert[] {
  if (alerts.some((alert) => alert.message === message && at - alert.at < QUIET_MS)) return alerts
  return [{ id: randomId(), type, message, at, isAcknowledged: false }, ...alerts].slice(0, MOST_ALERTS)
}
