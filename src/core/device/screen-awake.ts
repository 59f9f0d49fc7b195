import { useEffect } from 'react'
import { createLogger } from '../logger.ts'

const log = createLogger('ScreenAwake')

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
