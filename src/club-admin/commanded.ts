import { comparePlay, isPlayed } from '@/tournament/record/play-order.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import type { ClubTournament } from './queries.ts'

interface Commanded
  extends Pick<ClubTournament, 'id' | 'start_time' | 'finished_at' | 'is_forgotten' | 'is_archived'> {
  status: string
}

interface Kept {
  /** That the screen has commanded since it was opened, or that was chosen there: it stays, also when it is over. */
  chosenId: string
  /** That was commanded last on this device. */
  lastId: string | null
}

/** After its end a tournament has payouts to show and an award ceremony to announce. */
const AFTERWARDS_MS = 3 * 3_600_000

const isOpen = ({ status, is_forgotten, is_archived }: Commanded) =>
  !(isOver(status) || is_forgotten || is_archived)

/** Which tournament a screen commands, and among which it offers a choice: no other is commanded because it begins meanwhile. */
export function findCommanded<Row extends Commanded>(all: readonly Row[], kept: Kept, now: number) {
  const open = all.filter(isOpen).sort(comparePlay)
  const last = all.find(({ id }) => id === kept.lastId)
  const hasJustEnded = Date.parse(last?.finished_at ?? '') > now - AFTERWARDS_MS
  const goesOn = last && (isOpen(last) || (hasJustEnded && !open.some(isPlayed)))
  const commanded = all.find(({ id }) => id === kept.chosenId) ?? (goesOn ? last : (open[0] ?? all[0]))
  return { commanded, offered: !commanded || open.includes(commanded) ? open : [...open, commanded] }
}
