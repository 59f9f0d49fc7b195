import { useEffect, useRef } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import type { GameServerTable } from '../../client/use-game-table.ts'

const AFTER_MS = 500
/** Nobody is sat out so soon after he has come: he was it before. */
const JUST_CAME_MS = 40_000
const SIGNS_OF_LIFE = ['pointerdown', 'keydown'] as const

/**
 * Who comes back to his tournament's table plays on without a button. Who was sat out before an open screen has to
 * touch it first: otherwise the others would wait for him in each hand.
 */
export function useReturnToPlay({ myPlayer, isConnected, sitIn }: GameServerTable) {
  const cameAt = useRef(0)
  const isOut = isConnected && myPlayer?.status === 'sitting_out'
  useEffect(() => {
    if (isConnected) cameAt.current = Date.now()
  }, [isConnected])
  useEffect(() => {
    if (!isOut) return
    let wait: ReturnType<typeof setTimeout> | undefined
    const comeBack = () => {
      wait ??= setTimeout(() => {
        if (sitIn()) toast.success('🎮 Добро пожаловать обратно! Вы снова в игре.')
      }, AFTER_MS)
    }
    if (Date.now() - cameAt.current < JUST_CAME_MS) comeBack()
    for (const sign of SIGNS_OF_LIFE) addEventListener(sign, comeBack)
    return () => {
      clearTimeout(wait)
      for (const sign of SIGNS_OF_LIFE) removeEventListener(sign, comeBack)
    }
  }, [isOut, sitIn])
}
