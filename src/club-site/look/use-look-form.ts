import { checkContact } from '@/club/contacts.ts'
import type { useClubContentEditor } from '@/club/content.ts'
import { clubContentKey, saveClubContent } from '@/club/content.ts'
import { DESKTOP_DEFAULTS, type DesktopKey } from '@/club/desktop-look.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'

/** One text for each key, as it is stored: a switch is "true" or "false", a record is JSON. */
export type LookValues = Record<DesktopKey, string>

const KEYS = Object.keys(DESKTOP_DEFAULTS) as DesktopKey[]

export function useLookForm(
  club: { id: string; name: string },
  { getByType }: Pick<ReturnType<typeof useClubContentEditor>, 'getByType'>,
  onInvalid: () => void,
) {
  const stored = new Map(getByType('desktop').map((item) => [item.content_key, item.content_value]))
  const defaults = { ...DESKTOP_DEFAULTS, desktop_hero_title: club.name }
  return useSubmitForm({
    stored: Object.fromEntries(KEYS.map((key) => [key, stored.get(key) || defaults[key]])) as LookValues,
    defaults,
    validate: {
      desktop_social_telegram: (typed) => checkContact('telegram', typed),
      desktop_social_vk: (typed) => checkContact('vk', typed),
      desktop_social_website: (typed) => checkContact('website', typed),
    },
    onInvalid,
    submit: (changes) =>
      saveClubContent(
        club.id,
        Object.entries(changes).map(([key, value]) => ({
          content_type: 'desktop',
          content_key: key,
          content_value: value,
          title: key,
        })),
      ),
    reloads: [clubContentKey(club.id)],
    done: 'Настройки десктопа сохранены',
    failed: 'Ошибка сохранения',
  })
}

export type LookForm = ReturnType<typeof useLookForm>
