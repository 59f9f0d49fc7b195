/*
 * Sends the changes to credit balances: adding to one player or to all, taking a fixed sum, and
 * resetting to a standard one. Additions and removals go through `changeCredits`, while a reset
 * sets the balance with a call of its own. The hook's actions also tell the list which balance to
 * expect before the server has answered.
 */
import type { QueryKey } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { bookOnce } from '@/core/writing/book-once.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { PokerPlayer } from '../players.ts'

/** Said wherever they are given. */
export const CREDITS_WORTH = 'Кредиты — очки без цены. За столы и турниры платят алмазами'

export const CREDIT_RELOADS = [['poker players'], ['poker totals']]

/** For one player, or for everybody. Answers how many balances have changed. */
async function changeCredits(p_amount: number, p_player_id?: string) {
  const changed = await bookOnce('change_player_credits', { p_amount, p_player_id })
  // Zero changed balances counts as a failure: for one player he is gone, for everybody there was
  // nobody to credit.
  if (!changed) throw new Refused(p_player_id ? 'Игрок удалён' : 'Нет игроков для начисления')
  return changed
}

export const addPlayerCredits = ({ id }: PokerPlayer, amount: number) => changeCredits(amount, id)

/**
 * Leaving out the player id is what makes it everybody, so an id that is undefined by mistake
 * would credit all players.
 */
export const creditAllPlayers = (amount: number) => changeCredits(amount)

const TAKEN = 1000
const STANDARD = 10_000

/** `listed` is the key of the list that shows them. */
export function useCreditActions(listed: QueryKey) {
  const write = useWriter()
  // Replaces the credits in the one matching row and keeps the other row objects as they are.
  const expect = (id: string, credits: number) => [
    expectChange<PokerPlayer[]>(listed, (players) =>
      players.map((player) => (player.id === id ? { ...player, credits } : player)),
    ),
  ]
  return {
    // Each press takes them from what the one before has left.
    removePlayerCredits: ({ id, name, credits }: PokerPlayer) =>
      write({
        name: `credits ${id}`,
        content: credits,
        expected: expect(id, Math.max(0, (credits ?? 0) - TAKEN)),
        // The change is sent as a difference, not as a new balance. The expected balance stops at
        // zero: from 600 it shows 0, from 2500 it shows 1500.
        send: () => changeCredits(-TAKEN, id),
        done: `Снято ${TAKEN} кредитов у игрока ${name}`,
        failed: 'Ошибка при снятии кредитов',
        reloads: CREDIT_RELOADS,
      }),
    async resetPlayerBalance({ id, name, credits }: PokerPlayer) {
      const isSure = await confirm({
        title: 'Сбросить баланс?',
        text: `У игрока ${name} станет ${formatNumber(STANDARD)} кредитов вместо ${formatNumber(credits)}.`,
        action: 'Сбросить',
        danger: true,
      })
      if (!isSure) return
      write({
        name: `credits ${id}`,
        content: STANDARD,
        expected: expect(id, STANDARD),
        send: async () => {
          // `p_seen` carries the balance that the row had when the button was pressed, the same
          // one the question names; an unknown balance goes as 0.
          const reset = { p_player_id: id, p_balance: STANDARD, p_seen: credits ?? 0 }
          await unwrap(backendClient.rpc('set_player_credits', reset))
          return true
        },
        done: `Баланс игрока ${name} сброшен до 10,000`,
        failed: 'Ошибка при сбросе баланса',
        reloads: CREDIT_RELOADS,
      })
    },
  }
}
