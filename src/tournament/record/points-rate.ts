import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { POINTS_PER_ROUBLE } from './money.ts'

export const RATING_SETTING = 'rating_system_config'

/** What results are counted by; none where the administrators have never set anything. */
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

/** What the pool of every tournament is counted with, whatever this device has kept for itself. */
export const usePointsPerRouble = () =>
  readRate(
    useLiveQuery({
      queryKey: ['rating settings', 'shared'],
      queryFn: readSharedSettings,
      follows: 'settings:rating_system:record',
    }).data,
  )
