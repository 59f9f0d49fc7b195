import { useQuery, useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { createLogger } from '@/core/logger.ts'
import { unwrap } from '@/core/writing/write.ts'
import { LEAST_OFFSET, readLayouts, setCalibrationCache, type TableCalibration } from '../places.ts'
import type { changedLayouts } from './working-layouts.ts'

const log = createLogger('CalibrationSync')

const SETTING = 'poker_table_calibration'
const QUERY_KEY = ['poker-table-calibration']

interface SharedCalibration {
  calibration: TableCalibration
  lastUpdated: string
}

function parseCalibration(text: string): TableCalibration | null {
  try {
    const { positions, betOffsets } = JSON.parse(text)
    return { positions: readLayouts(positions), betOffsets: readLayouts(betOffsets, LEAST_OFFSET) }
  } catch {
    log.warn('Invalid JSON in setting_value')
    return null
  }
}

/** What all devices share; null where nobody has stored anything yet. */
async function loadCalibration(): Promise<SharedCalibration | null> {
  const [row] = await unwrap(
    backendClient.from('cms_settings').select('setting_value, updated_at').eq('setting_key', SETTING),
  )
  const calibration = row?.setting_value ? parseCalibration(row.setting_value) : null
  if (!row || !calibration) return null
  setCalibrationCache(calibration.positions, calibration.betOffsets)
  return { calibration, lastUpdated: row.updated_at }
}

/**
 * Where seats and bets stand, as administrators have fitted them for everybody. Each page that shows a table asks;
 * without an answer the table is drawn as this device knows it.
 */
export function useCalibrationSync() {
  const queries = useQueryClient()
  const { data, isPending, isError } = useQuery({
    queryKey: QUERY_KEY,
    queryFn: loadCalibration,
    staleTime: Number.POSITIVE_INFINITY,
  })
  return {
    isLoading: isPending,
    calibration: data?.calibration ?? null,
    lastUpdated: data?.lastUpdated ?? null,
    /** Whether the other devices get it. */
    async saveCalibration(changes: ReturnType<typeof changedLayouts>): Promise<boolean> {
      // Without the shared calibration nobody knows which of its rows have changed here.
      if (isError) return false
      try {
        await unwrap(
          backendClient.rpc('change_shared_setting', { p_key: SETTING, p_changes: changes as Json }),
        )
      } catch (error) {
        log.error('Failed to save calibration:', error)
        return false
      }
      await queries.refetchQueries({ queryKey: QUERY_KEY })
      return true
    },
  }
}
