import { useEffect, useRef } from 'react'
import { toast } from '@/ui/toast.ts'
import type { GameServerTable } from '../../client/use-game-table.ts'

const AFTER_MS = 500
const SIGNS_OF_LIFE = ['pointerdown', 'keydown'] as const

/**
 * Who comes back to his tournament's table plays on without a button. Who was sat out before an open screen has to
 * touch it first: otherwise the others would wait for him in each hand.
 */
export function useReturnToPlay({ myPlayer, isConnected, sitIn }: GameServerTable) {
  const hasPlayed = useRef(false)
  const isOut = isConnected && myPlayer?.isSittingOut === true
  const isIn = myPlayer?.isSittingOut === false
  useEffect(() => {
    if (isIn) hasPlayed.current = true
    if (!isOut) return
    let wait: ReturnType<typeof setTimeout> | undefined
    const comeBack = () => {
      wait ??= setTimeout(() => {
        if (sitIn()) toast.success('🎮 Добро пожаловать обратно! Вы снова в игре.')
      }, AFTER_MS)
    }
    if (!hasPlayed.current) comeBack()
    for (const sign of SIGNS_OF_LIFE) addEventListener(sign, comeBack)
    return () => {
      clearTimeout(wait)
      for (const sign of SIGNS_OF_LIFE) removeEventListener(sign, comeBack)
    }
  }, [isOut, isIn, sitIn])
}
