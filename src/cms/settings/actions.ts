/*
 * Writes the rows of cms_settings: adding, changing, saving several texts by key, and deleting.
 * The first three pass their request to changedRows and leave reloading to the caller. Deleting is
 * a hook that brings its own messages and reloads the settings list.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesInsert } from '@/core/backend/database.types.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { changedRows } from '@/core/writing/write.ts'
import { type CmsSetting, SETTINGS_KEY } from './queries.ts'

/**
 * Follows the columns that queries.ts selects, without the id and with null removed, so a form
 * always has a value to hold.
 */
export type SettingValues = {
  [Field in Exclude<keyof CmsSetting, 'id'>]: NonNullable<CmsSetting[Field]>
}

/**
 * Without onConflict the upsert goes by primary key: a known id overwrites its row, while a
 * setting_key held by another row isn't merged as it is in saveTexts.
 */
export const addSetting = (setting: TablesInsert<'cms_settings'>) =>
  changedRows(backendClient.from('cms_settings').upsert(setting))

/** Open to everybody, and new where a key was never set. */
export const saveTexts = (texts: Partial<Record<string, string>>) =>
  changedRows(
    backendClient.from('cms_settings').upsert(
      Object.entries(texts).map(([setting_key, text]) => ({
        setting_key,
        setting_value: text?.trim(),
        is_public: true,
      })),
      { onConflict: 'setting_key' },
    ),
  )

/**
 * Writes just the columns present in changes; the others keep their stored values.
 */
export const changeSetting = (id: string, changes: Partial<SettingValues>) =>
  changedRows(backendClient.from('cms_settings').update(changes).eq('id', id))

/**
 * Shares SETTINGS_KEY with useSiteSettings, so the deleted row leaves the open list.
 */
export const useDeleteSetting = () =>
  useRemoval('cms_settings', {
    done: 'Настройка удалена',
    failed: 'Не удалось удалить',
    reloads: [SETTINGS_KEY],
  })
