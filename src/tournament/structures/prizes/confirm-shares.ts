import { confirm } from '@/ui/dialogs/confirm.tsx'
import type { PayoutPlace } from './payouts.ts'
import { totalPercentage } from './prize-structure.ts'

/** True when a table may be stored. One that doesn't share out just the pool is asked about: a slip looks the same. */
export async function confirmShares(places: readonly PayoutPlace[]): Promise<boolean> {
  const total = totalPercentage(places)
  if (total === 100 || !places.length) return true
  return confirm({
    title: `Места получают вместе ${total}%. Сохранить?`,
    text:
      total > 100
        ? 'Больше фонда раздать нельзя: каждое место получит меньше, чем указано, в той же пропорции.'
        : `Остальные ${(100 - total).toFixed(1)}% фонда не достанутся никому.`,
    action: 'Сохранить',
  })
}
