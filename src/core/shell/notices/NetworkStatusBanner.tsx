import { useEffect, useSyncExternalStore } from 'react'
import { hasNetwork, onConnection } from '../../backend/connection.ts'
import { NoticeBar } from './NoticeBar.tsx'
import { useNetworkStatus } from './use-network-status.ts'

/** Says that the connection is gone, and that it is back. */
export function NetworkStatusBanner() {
  const { isOnline, wasOffline } = useNetworkStatus()
  const isAnswered = useSyncExternalStore(onConnection, hasNetwork)
  const isShown = !isOnline || wasOffline
  const reason = isAnswered ? 'Сервер не отвечает' : 'Нет подключения к интернету'

  // The page moves down to make room.
  useEffect(() => {
    document.documentElement.toggleAttribute('data-notice', isShown)
  }, [isShown])

  return (
    <NoticeBar isShown={isShown} isOnline={isOnline}>
      {isOnline ? 'Соединение восстановлено' : `${reason} — данные могут быть устаревшими`}
    </NoticeBar>
  )
}
