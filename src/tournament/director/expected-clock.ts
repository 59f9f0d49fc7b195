import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { type ExpectedChange, expectChange } from '@/core/writing/expected-changes.ts'
import { currentTournamentsKey, type Tournament } from './queries.ts'

/** What a clock that waits on this device will make of its tournament in the director's list. */
export function expectClock({ action, tournament_id, payload }: WaitingChange): ExpectedChange[] {
  if (action !== 'store_clock') return []
  const fields = payload.p_change as Partial<Tournament>
  return [
    expectChange<Tournament[]>(currentTournamentsKey, (tournaments) =>
      tournaments.map((tournament) =>
        tournament.id === tournament_id ? { ...tournament, ...fields } : tournament,
      ),
    ),
  ]
}
