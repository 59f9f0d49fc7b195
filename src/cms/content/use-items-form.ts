/*
 * Keeps edits to many texts in one flat form and turns them back into records when they are shown
 * or saved. Each text has two entries, its value and its active flag, under keys built from its
 * id. `withValues` joins the records with those entries, both for `current` and for `submit`, so
 * what is seen and what is stored are made the same way.
 */
import { useState } from 'react'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import type { Message } from '@/core/writing/messages.ts'
import { Refused } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { type CmsContentItem, SITE_CONTENT_KEY, saveItems } from '../content.ts'
import { describeItem, isBlog, isBrokenJson } from './describe-item.ts'

/**
 * The prefixes keep the two entries of a text apart: id 7 gives `value 7` and `active 7`.
 */
const valueKey = ({ id }: CmsContentItem) => `value ${id}`
const activeKey = ({ id }: CmsContentItem) => `active ${id}`

/**
 * `withValues` falls back to the record by `??`, so an emptied text or a flag set to `false` still
 * counts as an edit; a missing entry doesn't.
 */
type Values = Readonly<Record<string, string | boolean | undefined>>

const isIn = (values: Values, item: CmsContentItem) => valueKey(item) in values || activeKey(item) in values

/** The values and flags of many texts, changed here and stored together. */
export function useItemsForm(items: readonly CmsContentItem[], messages: { done: Message; failed: string }) {
  // Filled during render and never emptied, so a text that has left `items` can still be shown,
  // reset or saved.
  const [known] = useState(() => new Map<string, CmsContentItem>())
  for (const item of items) known.set(item.id, item)
  const isGone = ({ id }: CmsContentItem) => !items.some((item) => item.id === id)

  /** Somebody may delete a text that is being changed here: what was typed stays, and saving brings it back. */
  const withValues = (changes: Values, values: Values) =>
    [...items, ...[...known.values()].filter((item) => isGone(item) && isIn(changes, item))].map((item) => ({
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
    // Asks only if the stored blog is active and is about to be hidden; otherwise it agrees at
    // once.
    ask(_, values) {
      const blog = items.find((item) => isBlog(item) && item.is_active && !values[activeKey(item)])
      const question = { title: 'Скрыть блог?', action: 'Скрыть', danger: true }
      return !blog || confirm({ ...question, text: describeItem(blog) })
    },
    // Looks through the changed texts before anything is written: one piece of broken JSON refuses
    // the whole save, and untouched texts are not sent.
    async submit(changes, values) {
      const changed = withValues(changes, values).filter((item) => isIn(changes, item))
      const broken = changed.find(isBrokenJson)
      if (broken) throw new Refused(`Некорректный JSON: ${broken.content_key}`)
      return saveItems(changed)
    },
    reloads: [SITE_CONTENT_KEY],
    ...messages,
  })
  return {
    ...form,
    /** The texts with what has been changed here. */
    current: withValues(form.changes, form.values),
    isGone,
    /** Takes back what was changed in a text here. */
    reset(item: CmsContentItem) {
      // Prefers the last loaded record, because the item passed in usually comes from `current`
      // and already carries the edits.
      const { content_value, is_active } = known.get(item.id) ?? item
      form.set({ [valueKey(item)]: content_value ?? '', [activeKey(item)]: is_active })
    },
    write: (item: CmsContentItem, value: string) => form.set({ [valueKey(item)]: value }),
    show: (item: CmsContentItem, isActive: boolean) => form.set({ [activeKey(item)]: isActive }),
  }
}

export type ItemsForm = ReturnType<typeof useItemsForm>
