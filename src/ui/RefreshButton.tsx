import { Button } from '@mantine/core'
import { RefreshCw } from 'lucide-react'

interface RefreshButtonProps {
  isBusy?: boolean
  onClick: () => void
}

/** Reads again what no change tells of. */
export const RefreshButton = ({ isBusy, onClick }: RefreshButtonProps) => (
  <Button
    variant="default"
    leftSection={<RefreshCw size={18} aria-hidden />}
    loading={isBusy}
    onClick={onClick}
  >
    Обновить
  </Button>
)
