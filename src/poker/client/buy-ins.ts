import { useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { sendOnce } from '@/core/writing/book-once.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { GameServerTable } from './use-game-table.ts'

interface Seat {
  tableId: string
  playerId: string | null
}

const pay = (seat: Seat, amount: number) =>
  sendOnce([seat, amount], (key) =>
    callFunction(
      'poker-cashout',
      { ...seat, action: 'buy_in', amount, key },
      { refusal: 'Ошибка списания алмазов' },
    ),
  )

interface CashOut {
  /** Nothing yet while a hand is played: the stack goes into the wallet at its end. */
  paid: number | null
  is_waiting: boolean
}

/** Diamonds for chips, and back. What a player takes from the table is reckoned by the backend, not by this page. */
export function useBuyIns(game: GameServerTable, seat: Seat) {
  const [buyIn, isSitting] = useWrite(
    async (seatNumber: number, amount: number) => {
      await pay(seat, amount)
      if (!game.joinTable(seatNumber, amount))
        throw new Refused('Связь со столом прервалась. Алмазы вернутся в кошелёк через две минуты')
      return amount
    },
    { done: (amount) => `Вход за ${formatNumber(amount)} 💎`, failed: 'Ошибка входа за стол' },
  )
  const chips = (game.myPlayer?.stack ?? 0) + (game.myPlayer?.totalBetInHand ?? 0)
  /** His chips when he paid for more, until the new ones have arrived. */
  const [before, setBefore] = useState<number | null>(null)
  if (before !== null && chips > before) setBefore(null)
  const [topUp] = useWrite(
    async (amount: number) => {
      await pay(seat, amount)
      setBefore(chips)
      game.addChips(amount)
      return amount
    },
    { done: (amount) => `Докупка +${formatNumber(amount)} 💎`, failed: 'Ошибка докупки' },
  )
  const [cashOut, isLeaving] = useWrite(
    () => callFunction<CashOut>('poker-cashout', { ...seat, action: 'cashout' }),
    {
      done: ({ paid, is_waiting }) => {
        if (is_waiting) return ['Вы покинули стол', 'Стек вернётся в кошелёк после раздачи']
        return paid ? `Возвращено ${formatNumber(paid)} 💎` : undefined
      },
      failed: 'Ошибка возврата алмазов',
    },
  )
  return {
    buyIn,
    topUp,
    cashOut,
    /** More chips are paid for; they come with the next hand that begins. */
    isToppedUp: before !== null,
    /** What the player is waiting for, in words. */
    underway: isSitting ? 'Садимся за стол…' : isLeaving ? 'Возвращаем фишки…' : null,
  }
}
