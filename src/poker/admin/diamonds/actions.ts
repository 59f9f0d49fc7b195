/*
 * Books diamond changes through bookOnce, for one player or for all, and words the outcome of a
 * single one.
 */
import { bookOnce } from '@/core/writing/book-once.ts'
import { Refused } from '@/core/writing/write.ts'
import { formatSigned } from '@/ui/text/format.ts'
import { PLAYERS } from '../players.ts'
import type { Operation } from './movements.ts'
import { MOVEMENTS } from './queries.ts'

/** All that shows diamonds here. */
export const DIAMONDS = [PLAYERS, MOVEMENTS, ['poker totals']]

/** `count` is positive; the operation decides whether it is added or taken. */
export async function adjustDiamonds(player: string, operation: Operation, count: number, reason: string) {
  // Taking 50 is sent as -50, adding 50 or a bonus of 50 as 50. An empty reason is sent as null.
  const { success, error } = await bookOnce('admin_diamond_transaction', {
    p_player_id: player,
    p_amount: operation === 'admin_remove' ? -count : count,
    p_type: operation,
    p_description: reason || null,
  })
  if (!success) throw new Refused(error ?? 'Ошибка операции')
}

/**
 * Repeats the sign rule of adjustDiamonds, so the message shows the amount that was booked.
 */
export const tellAdjustment = ({ name }: { name: string | null }, operation: Operation, count: number) =>
  [
    'Операция выполнена успешно!',
    `${name}: ${formatSigned(operation === 'admin_remove' ? -count : count)} 💎`,
  ] as const

export const grantMassDiamondBonus = (count: number) => bookOnce('grant_diamond_bonus', { p_amount: count })
