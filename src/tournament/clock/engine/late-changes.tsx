import { backendNow } from '@/core/backend/backend-time.ts'
import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { choose } from '@/ui/dialogs/confirm.tsx'
import type { ClockColumns, ClockRow } from '../clock.ts'
import { isSameCourse } from '../clock-at.ts'
import { ClockComparison } from '../display/ClockComparison.tsx'
import { readClock, readClockLevels } from './clock-requests.ts'

/** After this long the others may have played on without a change. */
const LATE_MS = 60_000

type QueuedChange = WaitingChange & { timestamp: number }

/** What a person changed without a connection a while ago doesn't go to the hall unasked. */
export const isLateClock = ({ action, isAutomatic, timestamp }: QueuedChange) =>
  action === 'store_clock' && !isAutomatic && backendNow() - timestamp > LATE_MS

/**
 * Whether the clock of this device is to be set in the hall, where another one may have gone on meanwhile;
 * undefined while that can't be read, or the director has only closed the question.
 */
export async function askAboutLateClock(changes: WaitingChange[]): Promise<boolean | undefined> {
  const [first, last] = [changes[0], changes.at(-1)]
  if (!first || !last) return undefined
  const [stored, levels] = await Promise.all([
    readClock(first.tournament_id),
    readClockLevels(first.tournament_id),
  ])
  if (!stored || !levels) return undefined
  const own = { ...stored, ...(last.payload.p_change as unknown as ClockColumns) }
  const seen = { ...stored, ...(first.payload.p_seen as unknown as Partial<ClockRow>) }
  // Nothing to choose: they agree, or somebody has set the other clock, which then stays.
  const isStored = (clock: ClockRow) => isSameCourse(stored, clock, levels, backendNow())
  if (isStored(own) || !isStored(seen)) return true
  return choose({
    title: 'Какие часы верны?',
    text: (
      <>
        Без связи часы на этом устройстве изменили, а в зале этого не видели.
        <ClockComparison own={own} stored={stored} levels={levels} />
      </>
    ),
    action: 'Мои часы',
    refusal: 'Часы зала',
  })
}
