import { unwrap } from '../../src/core/writing/write.ts'
import { callerOf } from './shared/client.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** Diamonds for chips at a cash table, and back: how many come back the table knows, not who asks. */
async function pokerCashout(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы играть')
  const { playerId, tableId, amount, action, key, seatNumber } = await readJson(request)
  const place = { p_player_id: text(playerId), p_table_id: text(tableId) }
  const answer =
    action === 'buy_in'
      ? caller.client.rpc('buy_poker_chips', {
          ...place,
          p_amount: Number(amount),
          p_key: text(key) || null,
          // Missing where more chips are bought.
          p_seat: typeof seatNumber === 'number' ? seatNumber : null,
        })
      : caller.client.rpc('leave_poker_table', place)
  return reply(await unwrap(answer))
}

export default once(pokerCashout)
