import { useEffect, useRef, useState } from 'react'
import { createLogger } from '@/core/logger.ts'
import { failureText } from '@/core/write.ts'
import { toast } from '@/ui/toast.ts'
import { usePrizeWriter } from './actions.ts'
import { type PrizePlace, sameShares, totalPrizes } from './prize-structure.ts'
import type { PrizeData } from './queries.ts'

const log = createLogger('PrizeStructure')

/** Another device has stored its table first; by now this screen has read it and can decide anew. */
const isOvertaken = (error: { code?: string }) => error.code === 'P0409'

interface PrizeTables {
  /** What the field makes of the prizes. */
  wanted: PrizePlace[]
  stored: PrizePlace[]
  payouts: PrizeData['payouts']
}

/**
 * Stores the payout table anew whenever the field changes it, while that is switched on. What others store in
 * between stays until then.
 */
export function useFollowingPrizes(tournamentId: string, tables: PrizeTables, isOn: boolean) {
  const replace = usePrizeWriter(tournamentId)
  const latest = useRef(tables)
  latest.current = tables
  const [conflicts, setConflicts] = useState(0)

  const reason = isOn ? JSON.stringify({ wanted: tables.wanted, conflicts }) : ''
  useEffect(() => {
    const { wanted, stored, payouts } = latest.current
    const isCurrent = sameShares(wanted, stored) && totalPrizes(wanted).points === totalPrizes(stored).points
    if (!reason || isCurrent) return
    replace(wanted, payouts).then(
      () => toast.success('Сохранено', 'Структура призового фонда обновлена'),
      (error) => {
        if (isOvertaken(error)) return setConflicts((count) => count + 1)
        log.error('Error saving payout structure:', error)
        toast.error('Не удалось сохранить структуру призового фонда', failureText(error))
      },
    )
  }, [reason, replace])
}
