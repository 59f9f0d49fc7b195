import { backendClient } from '@/core/backend/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { keepCopy } from '@/core/reading/kept-copy.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { POINTS_PER_ROUBLE } from './money.ts'

export const RATING_SETTING = 'rating_system_config'

/** The settings by which results are counted, as JSON; null while the administrators have set none. */
export async function readSharedSettings(): Promise<string | null> {
  const [row] = await unwrap(
    backendClient
      .from('cms_settings')
      .select('setting_value')
      .eq('setting_key', RATING_SETTING)
      .eq('category', 'rating_system'),
  )
  return row?.setting_value ?? null
}

function readRate(settings: string | null | undefined): number {
  try {
    return JSON.parse(settings || '{}')?.pool_coefficient ?? POINTS_PER_ROUBLE
  } catch {
    return POINTS_PER_ROUBLE
  }
}

/** A copy on the device, so that the first pool that a screen shows is the right one. */
const copy = keepCopy<string | null>('shared_rating_settings', {
  maxAgeMs: Number.POSITIVE_INFINITY,
  log: createLogger('PointsRate'),
  title: 'rating settings',
})

/**
 * What pools are counted with, whatever this device has kept for itself. A tournament whose results were counted keeps the rate
 * of that moment.
 */
export function usePointsPerRouble(tournament?: { points_per_rouble: number | null } | null) {
  const rate = readRate(
    useLiveQuery({
      queryKey: ['rating settings', 'shared'],
      async queryFn() {
        const settings = await readSharedSettings()
        copy.write(settings)
        return settings
      },
      initialData: () => copy.read()?.data,
      initialDataUpdatedAt: 0,
      follows: 'settings:rating_system:record',
    }).data,
  )
  return tournament?.points_per_rouble ?? rate
}
