import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { type CmsSetting, SETTINGS_KEY } from './queries.ts'

export type SettingValues = {
  [Field in Exclude<keyof CmsSetting, 'id'>]: NonNullable<CmsSetting[Field]>
}

/** A new setting, or the changed columns of a stored one. */
export function saveSetting(id: string | undefined, changes: Partial<SettingValues>, values: SettingValues) {
  const table = backendClient.from('cms_settings')
  return changedRows(id ? table.update(changes).eq('id', id).select('id') : table.insert(values).select('id'))
}

export const useDeleteSetting = () =>
  useWrite(
    ({ id }: CmsSetting) =>
      changedRows(backendClient.from('cms_settings').delete().eq('id', id).select('id')),
    { done: 'Настройка удалена', failed: 'Не удалось удалить', reloads: [SETTINGS_KEY] },
  )
