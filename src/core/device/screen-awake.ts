import { useEffect } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { createLogger } from '../logger.ts'

const log = createLogger('ScreenAwake')

/**
 * Opened from an iPhone's home screen the lock is granted, and does nothing before iOS 18.4, which also brought the
 * `cookieStore`.
 */
const goesDarkAnyway = () =>
  Boolean((navigator as { standalone?: boolean }).standalone) && !('cookieStore' in window)

let isTold = false

function tellOnce() {
  if (isTold) return
  isTold = true
  toast.warning(
    'Экран может погаснуть',
    'Чтобы часы оставались видны, выберите в настройках устройства «Экран и яркость» → «Автоблокировка» → «Никогда»',
  )
}

/** Keeps the screen from going dark until the result is called. The platform drops its lock with each hiding. */
function holdScreenAwake(): () => void {
  let isWanted = true
  let lock: WakeLockSentinel | undefined

  async function request() {
    if (document.visibilityState !== 'visible') return
    try {
      lock = await navigator.wakeLock?.request('screen')
      log.debug('WakeLock acquired')
      if (!isWanted) lock?.release()
    } catch (error) {
      log.warn('WakeLock failed:', error)
    }
  }

  if (goesDarkAnyway()) tellOnce()
  request()
  document.addEventListener('visibilitychange', request)
  return () => {
    isWanted = false
    document.removeEventListener('visibilitychange', request)
    lock?.release()
  }
}

export function useScreenAwake(isWanted: boolean) {
  useEffect(() => (isWanted ? holdScreenAwake() : undefined), [isWanted])
}
