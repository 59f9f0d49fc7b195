import { comparePlay, isPlayed } from '@/tournament/record/play-order.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import type { ClubTournament } from './queries.ts'

interface Commanded
  extends Pick<ClubTournament, 'id' | 'start_time' | 'finished_at' | 'is_forgotten' | 'is_archived'> {
  status: string
}

/** After its end a tournament has payouts to show and an award ceremony to announce. */
const AFTERWARDS_MS = 3 * 3_600_000

/** The tournaments that may be commanded, what is played first; the one that just was stays among them until another is. */
export function offerToCommand<Row extends Commanded>(all: readonly Row[], keptId: string, now: number) {
  const isOpen = ({ status, is_forgotten, is_archived }: Row) =>
    !(isOver(status) || is_forgotten || is_archived)
  const open = all.filter(isOpen).sort(comparePlay)
  const hasJustEnded = ({ id, finished_at }: Row) =>
    id === keptId && Date.parse(finished_at ?? '') > now - AFTERWARDS_MS
  return open.some(isPlayed) ? open : [...open, ...all.filter((one) => !isOpen(one) && hasJustEnded(one))]
}
