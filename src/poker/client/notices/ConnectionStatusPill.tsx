import { Button, Loader } from '@mantine/core'
import { RefreshCw, WifiOff } from 'lucide-react'
import classes from './Notices.module.css'

interface ConnectionStatusPillProps {
  status: 'connecting' | 'connected' | 'disconnected'
  /** What the server has said about the end of the connection. */
  lastError?: string | null
  onReconnectNow: () => void
}

/** Says what keeps the table from being up to date; nothing while it is. */
export function ConnectionStatusPill({ status, lastError, onReconnectNow }: ConnectionStatusPillProps) {
  if (status === 'connected') return null
  const isConnecting = status === 'connecting'
  return (
    <div className={classes.pill} data-status={status} role="status">
      {isConnecting ? <Loader size={16} color="currentColor" /> : <WifiOff size={16} aria-hidden />}
      {lastError ?? (isConnecting ? 'Подключение...' : 'Соединение потеряно')}
      {!isConnecting && (
        <Button
          size="compact-sm"
          variant="white"
          color="dark"
          leftSection={<RefreshCw size={14} aria-hidden />}
          onClick={onReconnectNow}
        >
          {lastError ? 'Вернуться' : 'Сейчас'}
        </Button>
      )}
    </div>
  )
}
