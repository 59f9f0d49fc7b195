import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { type ExpectedChange, expectChange } from '@/core/writing/expected-changes.ts'
import { type Tournament, tournamentKey } from '../record/queries.ts'
import { currentTournamentsKey } from './queries.ts'

/** What a clock that waits on this device will make of its tournament, by itself and in the director's list. */
export function expectClock({ action, tournament_id, payload }: WaitingChange): ExpectedChange[] {
  if (action !== 'store_clock') return []
  const withClock = <Row extends Tournament | null>(tournament: Row): Row =>
    tournament?.id === tournament_id
      ? { ...tournament, ...(payload.p_change as Partial<Tournament>) }
      : tournament
  return [
    expectChange<Tournament | null>(tournamentKey(tournament_id), withClock),
    expectChange<Tournament[]>(currentTournamentsKey, (tournaments) => tournaments.map(withClock)),
  ]
}
