import { useEffect, useState, useSyncExternalStore } from 'react'
import { isOnline as getIsOnline, onConnection } from '../../backend/connection.ts'

const SAY_RESTORED_MS = 4000

/** Whether the device is online, and that it was not until a moment ago. */
export function useNetworkStatus() {
  const isOnline = useSyncExternalStore(onConnection, getIsOnline)
  const [wasOffline, setWasOffline] = useState(!isOnline)

  useEffect(() => {
    if (!isOnline) return setWasOffline(true)
    const timer = setTimeout(() => setWasOffline(false), SAY_RESTORED_MS)
    return () => clearTimeout(timer)
  }, [isOnline])

  return { isOnline, wasOffline }
}
