/*
 * Reads the settings that administrators keep and holds them under one query key. The row type is
 * derived from the request itself, so the selected columns decide what forms and writes can use.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { SETTING_CATEGORIES } from './settings.ts'

export const SETTINGS_KEY = ['site-settings']

/**
 * Rows of the same table in other categories are left out by the request and never reach the
 * settings page.
 */
const readSettings = () =>
  unwrap(
    backendClient
      .from('cms_settings')
      .select('id, setting_key, setting_value, setting_type, category, description, is_public')
      .in(
        'category',
        SETTING_CATEGORIES.map(({ value }) => value),
      )
      .order('category')
      .order('setting_key'),
  )

export type CmsSetting = Awaited<ReturnType<typeof readSettings>>[number]

/**
 * Follows one name per category, such as 'settings:general:record'. A category added to
 * SETTING_CATEGORIES is thereby both read and followed.
 */
export const useSiteSettings = () =>
  useLiveQuery({
    queryKey: SETTINGS_KEY,
    queryFn: readSettings,
    follows: SETTING_CATEGORIES.map(({ value }) => `settings:${value}:record` as const),
  })
