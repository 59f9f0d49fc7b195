import { ActionIcon, Button } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { useScreen } from '../theme/use-screen.ts'

interface RefreshButtonProps {
  label?: string
  isBusy?: boolean
  /** What it gives is waited for. */
  onClick: () => unknown
}

/** Reads again what no change tells of. */
export function RefreshButton({ label = 'Обновить', isBusy, onClick }: RefreshButtonProps) {
  const [isReading, setIsReading] = useState(false)
  const read = async () => {
    setIsReading(true)
    await onClick()
    setIsReading(false)
  }
  const button = { variant: 'default', loading: isBusy || isReading, onClick: read }
  // It is seldom pressed, and a phone's lines are for what is read.
  return useScreen('phone') ? (
    <ActionIcon {...button} aria-label={label}>
      <RefreshCw size={18} />
    </ActionIcon>
  ) : (
    <Button {...button} leftSection={<RefreshCw size={18} aria-hidden />}>
      {label}
    </Button>
  )
}
