import { useEffect } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { GameServerTable } from './use-game-table.ts'

/** Tells who comes in before the big blind has reached him why that costs more than one. */
export function usePostNews({ tableState, myPlayer }: GameServerTable) {
  const handId = tableState?.phase === 'preflop' ? tableState.handId : null
  // biome-ignore lint/correctness/useExhaustiveDependencies: what lies there when the hand begins
  useEffect(() => {
    if (!handId || !tableState || !myPlayer) return
    const { smallBlind, bigBlind, ante } = tableState
    const { totalBetInHand: paid, betAmount: live } = myPlayer
    if (paid - live - ante !== smallBlind) return
    const small = `пропущенный малый блайнд ${formatNumber(smallBlind)}`
    toast.info(
      `Вход в игру: ${formatNumber(paid)}`,
      live
        ? `Большой блайнд ${formatNumber(bigBlind)} и ${small}, чтобы не ждать своей очереди`
        : `Это ${small}`,
    )
  }, [handId])
}
