import { useEffect } from 'react'
import { createLogger } from '@/core/logger.ts'
import { failureText } from '@/core/write.ts'
import { toast } from '@/ui/toast.ts'
import { usePrizeWriter } from './actions.ts'
import { type PrizePlace, sameShares, totalPrizes } from './prize-structure.ts'
import type { PrizeData } from './queries.ts'

const log = createLogger('PrizeStructure')

/** Another device has stored its table first; this screen reads it and decides anew. */
const isOvertaken = (error: { code?: string }) => error.code === 'P0409'

/** Keeps the stored payout table as the field makes it, while that is wanted. */
export function useFollowingPrizes(
  tournamentId: string,
  { wanted, stored, payouts }: { wanted: PrizePlace[]; stored: PrizePlace[]; payouts: PrizeData['payouts'] },
  isOn: boolean,
) {
  const replace = usePrizeWriter(tournamentId)
  const isBehind = !sameShares(wanted, stored) || totalPrizes(wanted).points !== totalPrizes(stored).points
  // One attempt for each state of things: what was refused is not repeated until something changes.
  const change = isOn && isBehind ? JSON.stringify({ wanted, payouts }) : ''
  useEffect(() => {
    if (!change) return
    const { wanted, payouts } = JSON.parse(change)
    replace(wanted, payouts).then(
      () => toast.success('Сохранено', 'Структура призового фонда обновлена'),
      (error) => {
        log.error('Error saving payout structure:', error)
        if (!isOvertaken(error))
          toast.error('Не удалось сохранить структуру призового фонда', failureText(error))
      },
    )
  }, [change, replace])
}
