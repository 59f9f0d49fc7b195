import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { SETTING_CATEGORIES } from './settings.ts'

export const SETTINGS_KEY = ['site-settings']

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

export const useSiteSettings = () => useQuery({ queryKey: SETTINGS_KEY, queryFn: readSettings })
