import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { type ClockColumns, toInstant } from '../clock/clock.ts'

/** The backend writes moments with an offset, a device without one. */
const isFromDevice = (at: unknown): at is string => typeof at === 'string' && at.endsWith('Z')

/**
 * What a director did while his device went by a wrong time really happened `by` milliseconds later. What the backend had
 * told stays, and so does a level that began because the one before it was over, unless that one moves.
 */
export function correctTimes<Change extends WaitingChange>(changes: readonly Change[], by: number): Change[] {
  const corrected = new Map<string, string>()
  function correct(at: string): string {
    const right = corrected.get(at) ?? toInstant(Date.parse(at) + by)
    corrected.set(at, right)
    return right
  }

  function correctClock({ payload, isAutomatic }: WaitingChange): WaitingChange['payload'] {
    const seen = payload.p_seen as Partial<ClockColumns>
    const change = payload.p_change as ClockColumns
    const { level_started_at: seenAt } = seen
    const { level_started_at: startedAt } = change
    const isSeenWrong = isFromDevice(seenAt) && corrected.has(seenAt)
    const isWrong = isFromDevice(startedAt) && (isSeenWrong || (startedAt !== seenAt && !isAutomatic))
    return {
      ...payload,
      p_seen: isSeenWrong ? { ...seen, level_started_at: correct(seenAt) } : seen,
      p_change: isWrong ? { ...change, level_started_at: correct(startedAt) } : change,
    }
  }

  /** Each of several entries says when it was changed. */
  const correctEntries = (entries: { made_at?: string }[]) =>
    entries.map((one) => (isFromDevice(one.made_at) ? { ...one, made_at: correct(one.made_at) } : one))

  return changes.map((change) => {
    const { action, payload } = change
    if (action === 'store_clock') return { ...change, payload: correctClock(change) }
    if (action === 'change_entries') {
      const p_changes = correctEntries(payload.p_changes as { made_at?: string }[])
      return { ...change, payload: { ...payload, p_changes } }
    }
    const moments = ['p_gone_at', 'p_pressed_at'].flatMap((name) => {
      const at = payload[name]
      return isFromDevice(at) ? [[name, correct(at)]] : []
    })
    return { ...change, payload: { ...payload, ...Object.fromEntries(moments) } }
  })
}
