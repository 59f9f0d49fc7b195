/*
 * Reads and saves the tracking settings, which are rows of a general settings table told apart by
 * their category. Reading turns the rows into key and value pairs, whatever their keys. Saving
 * goes the other way: it picks the changed keys from TRACKING_SETTINGS, takes the description and
 * type from there, and sends all rows in one upsert.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { TRACKING_SETTINGS, type TrackingValues } from './tracking.ts'

/**
 * Shared by the read and the write: a row saved under another category would no longer be found by
 * the read.
 */
const CATEGORY = 'tracking'
export const TRACKING_KEY = ['tracking-settings']

const readTracking = async () =>
  (
    await unwrap(
      backendClient
        .from('cms_settings')
        .select('setting_key, setting_value')
        .eq('category', CATEGORY)
        .order('setting_key'),
    )
  ).map(({ setting_key, setting_value }) => ({ key: setting_key, value: setting_value }))

/**
 * A value may be null here, unlike in TrackingValues.
 */
export type StoredTracking = Awaited<ReturnType<typeof readTracking>>

export const useTracking = () =>
  useLiveQuery({ queryKey: TRACKING_KEY, queryFn: readTracking, follows: 'settings:tracking:record' })

/** Together or not at all. */
export const saveTracking = (changes: Partial<TrackingValues>) =>
  changedRows(
    backendClient.from('cms_settings').upsert(
      TRACKING_SETTINGS.filter(({ key }) => key in changes).map(({ key, description, ...setting }) => ({
        setting_key: key,
        setting_value: changes[key],
        setting_type: 'isSwitch' in setting ? ('boolean' as const) : ('text' as const),
        category: CATEGORY,
        description,
        is_public: false,
      })),
      { onConflict: 'setting_key' },
    ),
  )
