import { isFinished, isLive } from './statuses.ts'

interface Entry {
  status: string
  seat_number?: number | null
  final_position?: number | null
}

const hasCome = ({ status, seat_number }: Entry) => status !== 'registered' || Boolean(seat_number)

/**
 * The players for whom places are paid. Before play begins nobody knows who of the registered will come; later
 * those count who were confirmed or seated, or everybody where nobody was.
 */
export function findField<T extends Entry>(tournamentStatus: string, entries: readonly T[]): readonly T[] {
  if (isFinished(tournamentStatus))
    return entries.filter(({ final_position, status }) => final_position || status === 'eliminated')
  return isLive(tournamentStatus) && entries.some(hasCome) ? entries.filter(hasCome) : entries
}

/** Entered, but not there while the others play. */
export function findAbsent<T extends Entry>(tournamentStatus: string, entries: readonly T[]): T[] {
  const field = findField(tournamentStatus, entries)
  return entries.filter((entry) => !field.includes(entry))
}
