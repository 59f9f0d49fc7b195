/*
 * Runs the given action on a press and shows the button as loading until the result has arrived,
 * or for as long as the parent reports itself busy.
 */
import { Button } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { useState } from 'react'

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
    // A plain return value passes `await` too, so `onClick` needn't return a promise.
    await onClick()
    setIsReading(false)
  }
  return (
    <Button
      variant="default"
      leftSection={<RefreshCw size={18} aria-hidden />}
      loading={isBusy || isReading}
      onClick={read}
    >
      {label}
    </Button>
  )
}
