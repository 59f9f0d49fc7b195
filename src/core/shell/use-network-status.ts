/*
 * Mirrors the browser's online and offline events in React state and, after a reconnect, keeps
 * `wasOffline` raised for four seconds.
 */
import { useEffect, useState } from 'react'

const SAY_RESTORED_MS = 4000

/** Whether the device is online, and for a moment that it was not. */
export function useNetworkStatus() {
  const [isOnline, setIsOnline] = useState(navigator.onLine)
  const [wasOffline, setWasOffline] = useState(false)

  useEffect(() => {
    const goOnline = () => {
      setIsOnline(true)
      setWasOffline(true)
    }
    const goOffline = () => setIsOnline(false)
    window.addEventListener('online', goOnline)
    window.addEventListener('offline', goOffline)
    return () => {
      window.removeEventListener('online', goOnline)
      window.removeEventListener('offline', goOffline)
    }
  }, [])

  useEffect(() => {
    // Going offline again within the 4000 ms clears the timer, so `wasOffline` stays true until
    // the device has been online for a full window.
    if (!wasOffline || !isOnline) return
    const timer = setTimeout(() => setWasOffline(false), SAY_RESTORED_MS)
    return () => clearTimeout(timer)
  }, [wasOffline, isOnline])

  return { isOnline, wasOffline }
}
