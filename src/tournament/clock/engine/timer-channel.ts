import { backendNow } from '@/core/backend/backend-time.ts'
import { openChannel } from '@/core/reading/channel.ts'
import { TIMER_BROADCAST_PREFIX, type TimerBroadcastState, type TimerControlMessage } from './messages.ts'

/** What a tournament's channel brings. Anybody could have written a payload, so it is checked where it is used. */
export type TimerChannelEvent =
  | { type: 'stateHeard' | 'claimHeard' | 'releaseHeard'; payload: unknown }
  /** Joined, for the first time or again: what went over the channel before was not heard. */
  | { type: 'connected' }

const EVENTS = [
  ['timer_state', 'stateHeard'],
  ['control_claim', 'claimHeard'],
  ['control_release', 'releaseHeard'],
] as const

/** The controlling device sends once a second. A limit of a full second would drop some of these messages. */
const THROTTLE_MS = 900

/**
 * What a device sends while its connection is down may arrive when it is back, and is no longer true then. What comes from
 * the future was sent by one that goes by a wrong time.
 */
const TRUE_FOR_MS = 3000

const isTrue = (payload: { sentAt?: unknown } | undefined) =>
  typeof payload?.sentAt !== 'number' || Math.abs(backendNow() - payload.sentAt) <= TRUE_FOR_MS

/** The channel over which the devices of a tournament keep one clock. Nothing sent is queued or confirmed. */
export function openTimerChannel(tournamentId: string, heard: (event: TimerChannelEvent) => void) {
  let sentAt = Number.NEGATIVE_INFINITY
  const channel = openChannel(TIMER_BROADCAST_PREFIX + tournamentId, {
    isPrivate: true,
    mustBeHeard: true,
    listen(opened) {
      for (const [event, type] of EVENTS) {
        opened.on('broadcast', { event }, ({ payload }) => {
          if (isTrue(payload)) heard({ type, payload })
        })
      }
    },
    joined: () => heard({ type: 'connected' }),
  })

  const send = (event: string, message: object) => channel.send(event, { ...message, sentAt: backendNow() })

  function broadcastImmediate(state: TimerBroadcastState) {
    sentAt = performance.now()
    send('timer_state', state)
  }
  return {
    broadcastImmediate,
    /** At most about once a second; what comes sooner is dropped. */
    broadcast(state: TimerBroadcastState) {
      if (performance.now() - sentAt >= THROTTLE_MS) broadcastImmediate(state)
    },
    claimControl: (message: TimerControlMessage) => send('control_claim', message),
    releaseControl: (message: TimerControlMessage) => send('control_release', message),
    close: channel.close,
  }
}
