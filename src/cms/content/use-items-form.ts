import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import type { Message } from '@/core/writing/messages.ts'
import { type CmsContentItem, SITE_CONTENT_KEY, saveItems } from '../content.ts'

const valueKey = ({ id }: CmsContentItem) => `value ${id}`
const activeKey = ({ id }: CmsContentItem) => `active ${id}`

/** The values and flags of many texts, changed here and stored together. */
export function useItemsForm(items: readonly CmsContentItem[], messages: { done: Message; failed: string }) {
  const withValues = (values: Readonly<Record<string, string | boolean>>) =>
    items.map((item) => ({
      ...item,
      content_value: String(values[valueKey(item)] ?? item.content_value ?? ''),
      is_active: Boolean(values[activeKey(item)] ?? item.is_active),
    }))
  const form = useSubmitForm<Record<string, string | boolean>, unknown>({
    stored: Object.fromEntries(
      items.flatMap((item) => [
        [valueKey(item), item.content_value ?? ''],
        [activeKey(item), item.is_active],
      ]),
    ),
    submit: (changes, values) =>
      saveItems(withValues(values).filter((item) => valueKey(item) in changes || activeKey(item) in changes)),
    reloads: [SITE_CONTENT_KEY],
    ...messages,
  })
  return {
    ...form,
    /** The texts with what has been changed here. */
    current: withValues(form.values),
    write: (item: CmsContentItem, value: string) => form.set({ [valueKey(item)]: value }),
    show: (item: CmsContentItem, isActive: boolean) => form.set({ [activeKey(item)]: isActive }),
  }
}

export type ItemsForm = ReturnType<typeof useItemsForm>
