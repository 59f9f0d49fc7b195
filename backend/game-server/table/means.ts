import type { Clock } from '../clock.ts'
import type { Records } from '../records.ts'

/** What a table keeps outside of itself. */
export type TableRecords = Pick<
  Records,
  | 'read'
  | 'seat'
  | 'leave'
  | 'noteFarewell'
  | 'takeFarewell'
  | 'openHand'
  | 'closeHand'
  | 'noteSeats'
  | 'change'
  | 'findSeat'
>

export interface Means {
  records: TableRecords
  clock: Clock
  /** A whole number below the given one, which nobody can foresee. */
  draw(below: number): number
  /** Counts the hands that were played to their end. */
  handEnded?(): void
}
