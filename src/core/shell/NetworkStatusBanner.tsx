import { Wifi, WifiOff } from 'lucide-react'
import { useEffect } from 'react'
import classes from './NetworkStatusBanner.module.css'
import { useNetworkStatus } from './use-network-status.ts'

/** Says that the connection is gone, and that it is back. */
export function NetworkStatusBanner() {
  const { isOnline, wasOffline } = useNetworkStatus()
  const isShown = !isOnline || wasOffline
  const Icon = isOnline ? Wifi : WifiOff

  // The page moves down to make room.
  useEffect(() => {
    document.documentElement.toggleAttribute('data-notice', isShown)
  }, [isShown])

  return (
    <div
      className={classes.banner}
      data-shown={isShown || undefined}
      data-online={isOnline || undefined}
      role="status"
    >
      <Icon size={16} aria-hidden />
      {isOnline ? 'Соединение восстановлено' : 'Нет подключения к интернету — данные могут быть устаревшими'}
    </div>
  )
}
