import { Button } from '@mantine/core'
import { Calculator } from 'lucide-react'
import { useLatestRecalculation } from './recalculation.ts'

interface RecalculateRatingsButtonProps {
  /** Takes a tournament of this club only. */
  clubId?: string
  disabled?: boolean
}

/** Counts the results of the finished tournament that was created last anew. */
export function RecalculateRatingsButton({ clubId, disabled }: RecalculateRatingsButtonProps) {
  const [recalculate, isRunning] = useLatestRecalculation(clubId)
  return (
    <Button
      variant="default"
      leftSection={<Calculator size={18} />}
      disabled={disabled || isRunning}
      onClick={recalculate}
    >
      {isRunning ? 'Пересчитываем...' : 'Пересчитать рейтинги'}
    </Button>
  )
}
