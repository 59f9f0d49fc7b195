import { clubContentKey, type useClubContentEditor } from '@/club/content.ts'
import { DESKTOP_DEFAULTS, type DesktopKey, readRecord } from '@/club/desktop-look.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { unwrap } from '@/core/writing/write.ts'
import { DESKTOP_SECTIONS } from './sections.ts'

const { desktop_visible_sections: _, desktop_nav_labels: __, ...TEXTS } = DESKTOP_DEFAULTS

export type LookText = keyof typeof TEXTS

/**
 * One text for each key, as it is stored: a switch is "true" or "false". Of the two records each entry is a field by
 * itself, since somebody else may just be changing the next one.
 */
export type LookValues = Record<
  LookText | `desktop_visible_sections/${string}` | `desktop_nav_labels/${string}`,
  string
>

/** What changes, by key: a text, or some entries of a record. */
function changesByKey(changes: Partial<LookValues>) {
  const sent: { [key: string]: Json } = {}
  for (const [name, value = ''] of Object.entries(changes)) {
    const [key = name, section] = name.split('/')
    const entry = key === 'desktop_visible_sections' ? value !== 'false' : value
    sent[key] = section ? { ...(sent[key] as object), [section]: entry } : value
  }
  return sent
}

export function useLookForm(
  club: { id: string; name: string },
  { getByType }: Pick<ReturnType<typeof useClubContentEditor>, 'getByType'>,
) {
  const items = new Map(getByType('desktop').map((item) => [item.content_key, item.content_value]))
  const defaults = { ...TEXTS, desktop_hero_title: club.name }
  const record = <Value>(key: DesktopKey) => readRecord<Value>(items.get(key) ?? '')
  const visible = record<boolean>('desktop_visible_sections')
  const labels = record<string>('desktop_nav_labels')
  const stored: LookValues = { ...defaults }
  for (const key of Object.keys(TEXTS) as LookText[]) stored[key] = items.get(key) || defaults[key]
  for (const { id } of DESKTOP_SECTIONS) {
    stored[`desktop_visible_sections/${id}`] = String(visible[id] !== false)
    stored[`desktop_nav_labels/${id}`] = labels[id] ?? ''
  }
  return useSubmitForm({
    stored,
    defaults,
    submit: (changes) =>
      unwrap(backendClient.rpc('change_club_look', { p_clan_id: club.id, p_changes: changesByKey(changes) })),
    reloads: [clubContentKey(club.id)],
    done: 'Настройки десктопа сохранены',
    failed: 'Ошибка сохранения',
  })
}

export type LookForm = ReturnType<typeof useLookForm>
