/*
 * Words and shows the notice that a player has been moved to another table.
 */
import { toast } from '@/ui/feedback/toast.ts'
import type { OwnOnlineEntry } from '../queries.ts'

type Seat = Pick<OwnOnlineEntry, 'table' | 'seat_number'>

/**
 * Seats are counted from 0 but named from 1, so 3 becomes 4.
 */
export const nameSeat = ({ seat_number }: Pick<Seat, 'seat_number'>) => `место ${Number(seat_number) + 1}`

export const MOVED = 'Вас переместили!'

export const describeMove = (entry: Seat) =>
  `Для балансировки столов вы переведены на: ${entry.table?.name ?? 'Новый стол'}, ${nameSeat(entry)}`

export const tellMove = (entry: Seat) => toast.info(MOVED, describeMove(entry))
