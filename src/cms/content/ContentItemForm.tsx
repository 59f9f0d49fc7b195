/*
 * Adds a text to a page or changes the one given as `item`. A changed text is updated by its id. A
 * new visible one is stored by its key and takes the place of the text shown under it, after `ask`
 * has had that confirmed; a new hidden one is added as a row of its own. The type chosen decides
 * how the value is checked and how large its box is.
 */
import { Select, Switch, Textarea, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import {
  addContent,
  type CmsContentItem,
  changeContent,
  SITE_CONTENT_KEY,
  savePageContent,
} from '../content.ts'
import { MONOSPACE } from './ContentValue.tsx'
import { CONTENT_TYPES } from './content-types.ts'
import { describeItem, isBrokenJson } from './describe-item.ts'
import { isShown } from './shown-keys.ts'

/**
 * A type with an entry here also gets the taller box in monospace; the others use the placeholder
 * and rows from `words`.
 */
const LONG: Partial<Record<CmsContentItem['content_type'], string>> = {
  html: 'HTML контент...',
  json: '{"key": "value"}',
}

/**
 * `words` takes its type from this object, so a page that brings its own has to supply each entry.
 */
const WORDS = {
  key: 'header_title, hero_description...',
  value: 'Значение',
  placeholder: 'Значение контента',
  rows: 1,
  active: 'Активный',
  created: 'Новый элемент контента добавлен',
}

interface ContentItemFormProps {
  page: string
  /** All texts of the page. */
  items: readonly CmsContentItem[]
  /** What its fields are called beside a page's own form. */
  words?: typeof WORDS
  /** Without one a new text is made. */
  item?: CmsContentItem
  onClose: () => void
}

/** One text of a page with its key and its type. */
export function ContentItemForm({ page, items, words = WORDS, item, onClose }: ContentItemFormProps) {
  const form = useSubmitForm({
    of: item?.id ?? page,
    stored: {
      content_key: item?.content_key ?? '',
      content_type: item?.content_type ?? 'text',
      content_value: item?.content_value ?? '',
      is_active: item?.is_active ?? true,
    },
    validate: {
      content_key: (key) => (key.trim() ? null : 'Введите ключ'),
      // Looks at all the values instead of the one field, so that `isBrokenJson` gets the type
      // along with the text.
      content_value: (_, text) => (isBrokenJson(text) ? 'Некорректный JSON' : null),
    },
    ask(_, { content_key, is_active }) {
      // A hidden text or an unchanged sample under the same key raises no question.
      const stored = items.find(
        (one) => one.content_key === content_key.trim() && one.is_active && !one.is_sample,
      )
      // Only a new, visible text can push another aside, so edits and hidden additions pass
      // without asking.
      if (item || !is_active || !stored) return true
      const text = `${describeItem(stored)}. Новый текст встанет на место старого.`
      return confirm({
        title: 'Такой элемент уже есть. Заменить его?',
        text,
        action: 'Заменить',
        danger: true,
      })
    },
    submit(changes, { is_active, ...text }, id): Promise<unknown> {
      if (item) return changeContent(item.id, changes)
      // Trimmed just as in `ask`, so that the key looked up there is the one written here: «
      // hero_title » meets a stored `hero_title`.
      const added = { ...text, content_key: text.content_key.trim() }
      // A key has one visible text: the new one takes the place of the one before.
      if (is_active) return savePageContent(page, [added])
      // Hidden texts avoid `savePageContent`, which would replace the visible text of that key.
      // The row gets the form's id instead, and both stay.
      return addContent([{ ...added, id, page_slug: page, is_active }])
    },
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', item ? 'Контент обновлен' : words.created],
    failed: 'Не удалось сохранить контент',
    onDone: onClose,
  })
  const { content_key, content_type, content_value } = form.values
  const long = LONG[content_type]
  // A blank key gives an empty string here, so no note appears under the key and the switch keeps
  // its description.
  const isKeptOnly = content_key.trim() && !isShown(page, content_key.trim())
  // An existing text may be emptied, as any change unlocks the button, but a new one needs a
  // value. A missing key doesn't block it; validation reports that.
  return (
    <SubmitForm
      form={form}
      action="Сохранить"
      onCancel={onClose}
      isBlocked={item ? !form.isChanged : !content_value}
    >
      <FieldRow least="14rem">
        <TextInput
          label="Ключ контента"
          placeholder={words.key}
          description={isKeptOnly && 'Страница такой текст не показывает: он хранится здесь'}
          {...form.field('content_key', 100)}
        />
        <Select
          label="Тип контента"
          description={content_type === 'html' && 'На странице стоят слова без оформления'}
          data={CONTENT_TYPES.map(({ value, label }) => ({ value, label }))}
          allowDeselect={false}
          {...form.field('content_type')}
        />
      </FieldRow>
      <Textarea
        label={words.value}
        placeholder={long ?? words.placeholder}
        autosize
        minRows={long ? 6 : words.rows}
        styles={long ? MONOSPACE : undefined}
        {...form.field('content_value')}
      />
      <Switch
        label={words.active}
        description={!isKeptOnly && 'Элемент будет отображаться на сайте'}
        {...form.field('is_active')}
      />
    </SubmitForm>
  )
}
