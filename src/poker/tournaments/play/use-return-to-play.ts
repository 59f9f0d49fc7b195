import { useEffect, useRef } from 'react'
import { startStopwatch } from '@/core/device/clocks.ts'
import { toast } from '@/ui/feedback/toast.ts'
import type { GameServerTable } from '../../client/use-game-table.ts'

const AFTER_MS = 500
/** A player found sitting out so soon after he connected was sat out before, while he was away. */
const JUST_CAME_MS = 40_000
const SIGNS_OF_LIFE = ['pointerdown', 'keydown'] as const

/**
 * A player who comes back to his tournament's table is dealt in again at once. One who was sat out while the table was
 * open has to touch the screen first: he may have left it, and the others would wait for him in each hand.
 */
export function useReturnToPlay({ myPlayer, isConnected, sitIn }: GameServerTable) {
  const sinceComing = useRef(() => Number.POSITIVE_INFINITY)
  const isOut = isConnected && myPlayer?.status === 'sitting_out'
  useEffect(() => {
    if (isConnected) sinceComing.current = startStopwatch()
  }, [isConnected])
  useEffect(() => {
    if (!isOut) return
    let wait: ReturnType<typeof setTimeout> | undefined
    const comeBack = () => {
      wait ??= setTimeout(() => {
        if (sitIn()) toast.success('🎮 Добро пожаловать обратно! Вы снова в игре.')
      }, AFTER_MS)
    }
    if (sinceComing.current() < JUST_CAME_MS) comeBack()
    for (const sign of SIGNS_OF_LIFE) addEventListener(sign, comeBack)
    return () => {
      clearTimeout(wait)
      for (const sign of SIGNS_OF_LIFE) removeEventListener(sign, comeBack)
    }
  }, [isOut, sitIn])
}
