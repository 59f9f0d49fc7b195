import type { SeatRecord, TableRecord } from '../records.ts'
import { type Hand, settle } from '../rules/hand.ts'
import { recordOf } from './hand-record.ts'
import type { Means } from './means.ts'
import { type Step, showEnd } from './pace.ts'
import type { SeenHand } from './view.ts'

const FOLDED_PAUSE_MS = 1500
const SHOWDOWN_PAUSE_MS = 2500

interface Ending {
  steps: Step[]
  /** Until the next hand. */
  pauseMs: number
  /** What each seat has then. */
  stackOf: (seat: SeatRecord) => number
}

/**
 * Settles a hand. The result is stored before anybody sees it: whoever pulls a plug now changes nothing. Answers how it
 * is shown, or null when it couldn't be stored.
 */
export async function endHand(
  records: Means['records'],
  record: TableRecord,
  hand: SeenHand,
  final: Hand,
): Promise<Ending | null> {
  const percent = record.table_type === 'cash' ? record.rake_percent : 0
  const outcome = settle(final, { percent, cap: record.rake_cap })
  const finished = { seats: record.seats, final, outcome }
  const steps = showEnd(hand, finished)
  const next = await records.closeHand(hand.id, {
    ...recordOf({ setup: hand.setup, acts: hand.acts, ...finished }),
    shown_ms: steps.reduce((sum, { afterMs }) => sum + afterMs, 0),
  })
  if (!next) return null
  const pause = Math.max(SHOWDOWN_PAUSE_MS, record.auto_start_delay_seconds * 1000)
  return {
    steps,
    pauseMs: outcome.isUncontested ? FOLDED_PAUSE_MS : pause,
    stackOf: (seat) => next.seats.find(({ playerId }) => playerId === seat.playerId)?.stack ?? 0,
  }
}
