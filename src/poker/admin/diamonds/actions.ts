import { backendClient } from '@/core/backend/backend-client.ts'
import { isUnreachable, Refused, unwrap } from '@/core/writing/write.ts'
import { PLAYERS } from '../players.ts'
import type { Operation } from './movements.ts'
import { MOVEMENTS } from './queries.ts'

/** All that shows diamonds here. */
export const DIAMONDS = [PLAYERS, MOVEMENTS, ['poker totals']]

/** Sent again, diamonds would move twice. */
async function sendOnce<T>(request: PromiseLike<{ data: T; error: unknown }>) {
  try {
    return await unwrap(request)
  } catch (error) {
    if (!isUnreachable(error)) throw error
    throw new Refused('Ответ не пришёл. Посмотрите в истории, прошла ли операция, прежде чем повторять её')
  }
}

/** How many is written without a sign: the operation tells it. */
export async function adjustDiamonds(player: string, operation: Operation, count: number, reason: string) {
  const { success, error } = await sendOnce(
    backendClient.rpc('admin_diamond_transaction', {
      p_player_id: player,
      p_amount: operation === 'admin_remove' ? -count : count,
      p_type: operation,
      p_description: reason || null,
    }),
  )
  if (!success) throw new Refused(error ?? 'Ошибка операции')
}

export const grantMassDiamondBonus = (count: number) =>
  sendOnce(backendClient.rpc('grant_diamond_bonus', { p_amount: count }))
