import { callFunction } from '@/core/backend/call-function.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { formatNumber } from '@/ui/format.ts'
import type { GameServerTable } from './use-game-table.ts'

interface Seat {
  tableId: string
  playerId: string | null
}

const move = <Answer extends object>(seat: Seat, action: 'buy_in' | 'cashout', amount = 0) =>
  callFunction<Answer>('poker-cashout', { ...seat, action, amount })

interface CashOut {
  /** Nothing yet while a hand is played: the stack goes into the wallet at its end. */
  paid: number | null
  is_waiting: boolean
}

/** Diamonds for chips, and back. How much somebody has at the table the backend knows, not this page. */
export function useBuyIns(game: GameServerTable, seat: Seat) {
  const [buyIn, isSitting] = useWrite(
    async (seatNumber: number, amount: number) => {
      await move(seat, 'buy_in', amount)
      if (!game.joinTable(seatNumber))
        throw new Refused('Связь со столом прервалась. Алмазы вернутся в кошелёк через две минуты')
      return amount
    },
    { done: (amount) => `Вход за ${formatNumber(amount)} 💎`, failed: 'Ошибка входа за стол' },
  )
  const [topUp] = useWrite(
    async (amount: number) => {
      await move(seat, 'buy_in', amount)
      game.addChips()
      return amount
    },
    { done: (amount) => `Докупка +${formatNumber(amount)} 💎`, failed: 'Ошибка докупки' },
  )
  const [cashOut, isLeaving] = useWrite(() => move<CashOut>(seat, 'cashout'), {
    done: ({ paid, is_waiting }) => {
      if (is_waiting) return ['Вы покинули стол', 'Стек вернётся в кошелёк после раздачи']
      return paid ? `Возвращено ${formatNumber(paid)} 💎` : undefined
    },
    failed: 'Ошибка возврата алмазов',
  })
  return { buyIn, isSitting, topUp, cashOut, isLeaving }
}
