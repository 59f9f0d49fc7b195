import { useNetwork } from '@mantine/hooks'
import { useEffect } from 'react'
import { NoticeBar } from './NoticeBar.tsx'
import { useNetworkStatus } from './use-network-status.ts'

/** Says that the connection is gone, and that it is back. */
export function NetworkStatusBanner() {
  const { isOnline, wasOffline } = useNetworkStatus()
  const { online: hasNetwork } = useNetwork()
  const isShown = !isOnline || wasOffline
  const reason = hasNetwork ? 'Сервер не отвечает' : 'Нет подключения к интернету'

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
