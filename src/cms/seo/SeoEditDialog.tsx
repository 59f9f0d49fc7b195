/*
 * Edits the SEO record of one page, or makes a new one when no `record` is given. `valuesOf` turns
 * the stored record into form values, `useSubmitForm` tracks the changes, and submitting hands
 * them to `saveSEOData`, with `onClose` run once that is done. Meanwhile each change of the values
 * is reported through `onTyped`, so a preview outside can follow the typing.
 */
import { Select, Textarea, TextInput } from '@mantine/core'
import { useEffect } from 'react'
import { PictureField } from '@/core/files/PictureField.tsx'
import { CountedInput } from '@/core/forms/CountedInput.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { PLATFORM_ADDRESS } from '@/core/site/settings.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { ROBOTS_OPTIONS, SEO_PAGE_OPTIONS } from './options.ts'
import { type CmsPageSeo, EMPTY_SEO, SEO_RECORDS_KEY, type SeoValues, saveSEOData } from './use-cms-seo.ts'

/**
 * Inputs need strings, so null columns become empty ones. Robots is the exception: it is chosen
 * from a list that can't be cleared, and starts at `index, follow` when nothing is stored.
 */
const valuesOf = (record: CmsPageSeo): SeoValues => ({
  page_slug: record.page_slug,
  meta_title: record.meta_title ?? '',
  meta_description: record.meta_description ?? '',
  meta_keywords: record.meta_keywords ?? '',
  og_title: record.og_title ?? '',
  og_description: record.og_description ?? '',
  og_image: record.og_image ?? '',
  canonical_url: record.canonical_url ?? '',
  robots_meta: record.robots_meta ?? 'index, follow',
})

interface SeoEditDialogProps {
  /** The stored record that is changed; without one a new one is made. */
  record?: CmsPageSeo
  /**
   * Called after a successful save as well as on cancel.
   */
  onClose: () => void
  /** For previews elsewhere. */
  onTyped?: (values: SeoValues) => void
}

/** What one page tells search engines and messengers. It stands in its list, above or in place of a record. */
export function SeoEditDialog({ record, onClose, onTyped }: SeoEditDialogProps) {
  const form = useSubmitForm({
    of: record?.id,
    stored: record ? valuesOf(record) : EMPTY_SEO,
    validate: { page_slug: (slug) => (slug ? null : 'Выберите страницу') },
    // The record's id tells changing from making: it is undefined for a new record.
    submit: (changes, values, id) => saveSEOData(record?.id, changes, values, id),
    reloads: [SEO_RECORDS_KEY],
    done: ['Успешно', record ? 'SEO данные обновлены' : 'SEO данные созданы'],
    failed: 'Не удалось сохранить SEO данные',
    onDone: onClose,
  })
  // Runs after the first render too, so a preview begins with the stored values and not with the
  // first keystroke. `onTyped` should keep its identity between renders: a new function each time
  // runs both effects again, and a parent that sets state in it would keep rendering.
  useEffect(() => onTyped?.(form.values), [form.values, onTyped])
  // Its cleanup empties the preview when the form goes away; otherwise the last typed values would
  // stay there. If `onTyped` changes, the old callback gets the empty values before the new one
  // gets the current ones, as React runs cleanups before effects.
  useEffect(() => () => onTyped?.(EMPTY_SEO), [onTyped])
  const pages = SEO_PAGE_OPTIONS.map(({ value, label, path }) => ({ value, label: `${label} (${path})` }))
  // A record may belong to a slug that the options don't list, as the analyzer accepts any typed
  // slug. The select shows just values found in its data, so such a slug is added as an option of
  // its own, without a path.
  const isOther = record && !pages.some(({ value }) => value === record.page_slug)
  // The page can be chosen just for a new record; for a stored one the select is disabled, so a
  // record can't move to another slug here. Likewise the submit button waits for a change only
  // when a record is being edited.
  return (
    <Card title={record ? 'Редактирование SEO данных' : 'Новые SEO данные'}>
      <SubmitForm
        form={form}
        action={record ? 'Обновить' : 'Сохранить'}
        isBlocked={Boolean(record) && !form.isChanged}
        onCancel={onClose}
      >
        <FieldRow least="16rem">
          <Select
            label="Страница"
            placeholder="Выберите страницу"
            data={isOther ? [...pages, record.page_slug] : pages}
            disabled={Boolean(record)}
            allowDeselect={false}
            {...form.field('page_slug')}
          />
          <Select
            label="Robots Meta"
            data={[...ROBOTS_OPTIONS]}
            allowDeselect={false}
            {...form.field('robots_meta')}
          />
        </FieldRow>
        <SectionHeading level={4} title="Основные мета-теги" />
        <CountedInput
          label="Meta Title"
          placeholder="Заголовок страницы (60 символов)"
          {...form.counted('meta_title', 60)}
        />
        <CountedInput
          label="Meta Description"
          placeholder="Описание страницы (160 символов)"
          rows={3}
          {...form.counted('meta_description', 160)}
        />
        <TextInput
          label="Meta Keywords"
          placeholder="ключевые, слова, через, запятую"
          {...form.field('meta_keywords')}
        />
        <TextInput
          label="Canonical URL"
          description="Действует на том сайте, которому принадлежит адрес"
          placeholder={`${PLATFORM_ADDRESS}/about`}
          {...form.field('canonical_url')}
        />
        <SectionHeading level={4} title="Open Graph" />
        <TextInput
          label="OG Title"
          placeholder="Заголовок для социальных сетей"
          {...form.field('og_title')}
        />
        <Textarea
          label="OG Description"
          placeholder="Описание для социальных сетей"
          rows={3}
          {...form.field('og_description')}
        />
        <PictureField
          label="OG Image"
          ratio="1200 / 630"
          addressPlaceholder={`${PLATFORM_ADDRESS}/og-image.png`}
          place={{ bucket: 'gallery', folder: 'seo' }}
          {...form.field('og_image')}
        />
      </SubmitForm>
    </Card>
  )
}
