import { useEffect, useRef, useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { forgetDeedsOf } from '@/core/backend/same-deed.ts'
import { sendOnce } from '@/core/writing/book-once.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { GameServerTable } from './use-game-table.ts'

interface Place {
  tableId: string
  playerId: string | null
}

/** With a seat, which is his from then on, or as more chips for the one that he has. */
const pay = (place: Place, amount: number, seatNumber?: number) =>
  sendOnce([place, amount, seatNumber], (key) =>
    callFunction(
      'poker-cashout',
      { ...place, action: 'buy_in', amount, seatNumber, key },
      { refusal: 'Ошибка списания алмазов' },
    ),
  )

interface CashOut {
  /** Nothing yet while a hand is played: the stack goes into the wallet at its end. */
  paid: number | null
  is_waiting: boolean
}

async function takeBack(place: Place) {
  const answer = await callFunction<CashOut>('poker-cashout', { ...place, action: 'cashout' })
  forgetDeedsOf(place.tableId)
  return answer
}

/** Pays for a seat first, and takes it as soon as the line to the table allows. */
function useSeatPurchase(game: GameServerTable, place: Place) {
  const { isConnected, connectionStatus, closedBecause, joinTable, error, clearError } = game
  const { tableId, playerId } = place
  const hasSeat = game.myPlayer !== null
  /** Paid for, and not taken yet. */
  const [paid, setPaid] = useState<{ seatNumber: number; amount: number } | null>(null)
  /** What was paid for a seat that he didn't get is on its way back. */
  const returning = useRef<Promise<unknown>>(undefined)
  const giveUp = useRef<(() => void) | null>(null)
  const hasLeft = useRef(false)
  useEffect(() => {
    hasLeft.current = false
    return () => {
      hasLeft.current = true
      giveUp.current?.()
    }
  }, [])

  const [buyIn, isPaying] = useWrite(
    async (seatNumber: number, amount: number) => {
      // Another window has the table, or nobody has it any more.
      if (connectionStatus === 'disconnected') throw new Refused(closedBecause ?? undefined)
      clearError()
      await returning.current
      await pay(place, amount, seatNumber)
      // Meanwhile he has gone elsewhere.
      if (hasLeft.current) await takeBack(place)
      else setPaid({ seatNumber, amount })
    },
    { failed: 'Ошибка входа за стол' },
  )

  const isRefused = error !== null
  const isOver = hasSeat || isRefused || connectionStatus === 'disconnected'
  giveUp.current = paid && !isOver ? () => takeBack(place).catch(() => {}) : null
  useEffect(() => {
    if (paid && isConnected) joinTable(paid.seatNumber, paid.amount)
  }, [paid, isConnected, joinTable])
  useEffect(() => {
    if (!paid || !isOver) return
    if (hasSeat) toast.success(`Вход за ${formatNumber(paid.amount)} 💎`)
    // Not every game server does so when it refuses somebody.
    else if (isRefused) returning.current = takeBack({ tableId, playerId }).catch(() => {})
    setPaid(null)
  }, [paid, isOver, hasSeat, isRefused, tableId, playerId])
  return { buyIn, isSitting: isPaying || paid !== null }
}

/** Diamonds for chips, and back. What a player takes from the table is reckoned by the backend, not by this page. */
export function useBuyIns(game: GameServerTable, place: Place, isInHand: boolean) {
  const { buyIn, isSitting } = useSeatPurchase(game, place)
  const hasSeat = game.myPlayer !== null
  const chips = (game.myPlayer?.stack ?? 0) + (game.myPlayer?.totalBetInHand ?? 0)
  /** His chips when he paid for more, until the new ones have arrived. */
  const [before, setBefore] = useState<number | null>(null)
  if (before !== null && chips > before) setBefore(null)
  const [addChips] = useWrite(
    async (amount: number) => {
      await pay(place, amount)
      setBefore(chips)
      game.addChips(amount)
      return amount
    },
    { done: (amount) => `Докупка +${formatNumber(amount)} 💎`, failed: 'Ошибка докупки' },
  )
  /** Between two hands there is hardly time to choose: what was asked for during one is bought when it is over. */
  const [wish, setWish] = useLasting<number | null>('wanted chips', null)
  // How a hand has ended is stored before he sees it, and a refusal would tell.
  const isShown = game.tableState?.phase !== 'showdown' || game.result !== null
  const isDue = wish !== null && game.tableState !== null && !isInHand && isShown
  useEffect(() => {
    if (!isDue) return
    setWish(null)
    if (hasSeat) addChips(wish)
  }, [isDue, wish, setWish, hasSeat, addChips])
  function topUp(amount: number) {
    if (!isInHand) return addChips(amount)
    setWish(amount)
    toast.info(
      'Докупка доступна только между раздачами',
      `+${formatNumber(amount)} 💎 придут, когда закончится эта`,
    )
  }
  const [cashOut, isLeaving] = useWrite(() => takeBack(place), {
    done: ({ paid, is_waiting }) => {
      if (is_waiting) return ['Вы покинули стол', 'Стек вернётся в кошелёк после раздачи']
      return paid ? `Возвращено ${formatNumber(paid)} 💎` : undefined
    },
    failed: 'Ошибка возврата алмазов',
  })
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
