import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { isRefusal, unwrap } from '@/core/writing/write.ts'
import { RATING_SETTING, readSharedSettings } from '../record/points-rate.ts'
import {
  calculateRatingChange,
  DEFAULT_RATING_PROFILE,
  parseRatingSettings,
  type RatingChangeInput,
  type RatingSystemSettings,
} from './rating-settings.ts'

const log = createLogger('RatingConfig')

const LOCAL_COPY = 'ratingSystemConfig'
const ratingSettingsKey = ['rating settings']

/** What became of a save. With `fallback` only this device keeps it, since others may change what all share. */
export type Saved = { success: true; fallback?: true } | { success: false; error: unknown }

function readLocalCopy(): RatingSystemSettings {
  try {
    return parseRatingSettings(localStorage.getItem(LOCAL_COPY) ?? '{}')
  } catch (error) {
    log.error('Error loading from localStorage:', error)
    return DEFAULT_RATING_PROFILE
  }
}

async function readRatingSettings(): Promise<RatingSystemSettings> {
  try {
    const shared = await readSharedSettings()
    if (shared) return parseRatingSettings(shared)
  } catch (error) {
    log.error('Error loading rating system config:', error)
  }
  return readLocalCopy()
}

/** What isn't named stays as others have set it; the stored record is whole. */
const store = (changes: Partial<RatingSystemSettings>) =>
  unwrap(
    backendClient.rpc('change_shared_setting', {
      p_key: RATING_SETTING,
      p_changes: changes,
      p_defaults: DEFAULT_RATING_PROFILE,
    }),
  )

/** The rating settings that all clubs and tournaments share; administrators store them. */
export function useRatingSystemConfig() {
  const queries = useQueryClient()
  const query = useLiveQuery({
    queryKey: ratingSettingsKey,
    queryFn: readRatingSettings,
    follows: 'settings:rating_system:record',
  })
  const config = query.data ?? DEFAULT_RATING_PROFILE
  const show = (settings: RatingSystemSettings) => queries.setQueryData(ratingSettingsKey, settings)

  return {
    config,
    isLoading: query.isPending,
    async saveConfig(changes: Partial<RatingSystemSettings>): Promise<Saved> {
      let isShared = true
      try {
        await store(changes)
      } catch (error) {
        log.error('Error saving rating system config:', error)
        // What got lost on its way may be pressed again. Kept here alone, it would count on this device as if all had it.
        if (!isRefusal(error)) return { success: false, error }
        isShared = false
      }
      const settings = { ...config, ...changes }
      try {
        localStorage.setItem(LOCAL_COPY, JSON.stringify(settings))
      } catch (error) {
        if (!isShared) return { success: false, error }
      }
      show(settings)
      return isShared ? { success: true } : { success: true, fallback: true }
    },
    async resetToDefaults() {
      show(DEFAULT_RATING_PROFILE)
      localStorage.removeItem(LOCAL_COPY)
      await store(DEFAULT_RATING_PROFILE).catch((error) => log.warn('Could not reset config in DB:', error))
    },
    calculateRatingChange: (finish: RatingChangeInput) => calculateRatingChange(finish, config),
    reloadConfig: () => queries.invalidateQueries({ queryKey: ratingSettingsKey }),
  }
}
