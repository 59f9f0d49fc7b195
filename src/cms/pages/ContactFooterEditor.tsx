/*
 * Edits the stored contact, footer and service texts that CONTACT_FOOTER_FIELDS describes. The
 * editor loads the items of those pages and hands them to Fields, which looks up an item for each
 * described field. Fields with an item become inputs of one form, saved together. Those without
 * one are marked as absent, and a single button creates them all with their starting values; after
 * that they can be edited like the rest.
 */
import { Alert, Badge, Button, Stack, Text, Textarea, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, plural } from '@/ui/text/format.ts'
import { useItemsForm } from '../content/use-items-form.ts'
import {
  addContent,
  type CmsContentItem,
  describeCreated,
  SITE_CONTENT_KEY,
  useCmsContentAdmin,
} from '../content.ts'
import { CONTACT_FOOTER_FIELDS } from './contact-fields.ts'

/**
 * Taken from the field list, so a section added there is loaded here without further change.
 */
const PAGES = CONTACT_FOOTER_FIELDS.map(({ page }) => page)

/** Contacts, services and the words below every page. */
export default function ContactFooterEditor() {
  // An empty answer must not count as empty for QueryState: with nothing stored yet, Fields still
  // has to appear, as it holds the button that creates the texts.
  const query = useCmsContentAdmin(PAGES)
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Контакты и футер"
        caption="Редактирование контактной информации и содержимого футера"
      >
        <RefreshButton isBusy={query.isRefetching} onClick={() => query.refetch()} />
      </SectionHeading>
      <Text c="dimmed">
        Контакты и копирайт стоят внизу главных страниц, остальные тексты сайт пока не показывает. Реквизиты в
        оферте меняются в разделе «Настройки».
      </Text>
      <QueryState query={query} failed="Не удалось загрузить контент" isEmpty={() => false}>
        {(items) => <Fields items={items} />}
      </QueryState>
    </Stack>
  )
}

/**
 * A component of its own because its form hook needs the loaded items, which exist only once
 * QueryState calls its child function.
 */
function Fields({ items }: { items: readonly CmsContentItem[] }) {
  const form = useItemsForm(items, {
    done: ['Успешно', 'Все изменения сохранены'],
    failed: 'Не удалось сохранить изменения',
  })
  // Searches the form's current items, not the loaded ones, so inputs show what is being typed.
  // Should a page hold the same key twice, the last one is shown and edited.
  const find = (page: string, key: string) =>
    form.current.findLast(({ page_slug, content_key }) => page_slug === page && content_key === key)
  // What counts is whether an item exists, not whether it has text: a stored but empty phone isn't
  // missing. If only contact.phone and footer.brand_subtitle have no item, this gives two rows,
  // the first with the value '' and the second with 'Poker Club'.
  const missing = CONTACT_FOOTER_FIELDS.flatMap(({ page, fields }) =>
    fields
      .filter(({ key }) => !find(page, key))
      .map(({ key, value }) => ({ page_slug: page, content_key: key, content_value: value })),
  )
  // Writes apart from the form below, so creating texts doesn't submit edits made in the inputs.
  const [create, isCreating] = useWrite(() => addContent(missing), {
    reloads: [SITE_CONTENT_KEY],
    // Counts what addContent returned, not the length of the list that was sent.
    done: (created) => ['Успешно', describeCreated(created.length)],
    failed: 'Не удалось создать контент',
  })
  // The form lists every described field, also the absent ones, so an editor sees where the gaps
  // in the notice above it are.
  return (
    <>
      {missing.length > 0 && (
        <Alert color="warning" title="Не хватает контента">
          <Text mb="sm">
            {plural(missing.length, ['Обнаружен', 'Обнаружено', 'Обнаружено'])}{' '}
            {counted(missing.length, [
              'отсутствующий элемент',
              'отсутствующих элемента',
              'отсутствующих элементов',
            ])}
          </Text>
          <Button variant="default" loading={isCreating} onClick={create}>
            Создать недостающий контент
          </Button>
        </Alert>
      )}
      <SubmitForm
        form={form}
        action="Сохранить все изменения"
        busyAction="Сохранение всех изменений..."
        isBlocked={!form.isChanged}
      >
        {CONTACT_FOOTER_FIELDS.map(({ page, title, caption, icon: Icon, fields }) => (
          <Card key={page} level={2} title={title} caption={caption} leading={<Icon size={20} aria-hidden />}>
            {fields.map(({ key, label, rows, placeholder, icon: FieldIcon }) => {
              // An input needs an item to write to, since form.write takes the item itself.
              // Without one, a note takes the input's place.
              const item = find(page, key)
              // Both inputs take the same props; rows is undefined for a single line.
              const Input = rows ? Textarea : TextInput
              return item ? (
                <Input
                  key={key}
                  label={
                    <>
                      {label}{' '}
                      <Badge variant={item.is_active ? 'default' : 'filled'} color="gray">
                        {item.is_active ? 'Активен' : 'Скрыт'}
                      </Badge>
                    </>
                  }
                  description={`Ключ: ${page}.${key}`}
                  rows={rows}
                  placeholder={placeholder}
                  leftSection={FieldIcon && <FieldIcon size={18} aria-hidden />}
                  value={item.content_value ?? ''}
                  onChange={(event: { currentTarget: { value: string } }) =>
                    form.write(item, event.currentTarget.value)
                  }
                />
              ) : (
                <div key={key}>
                  {label}{' '}
                  <Badge variant="filled" color="warning">
                    Отсутствует
                  </Badge>
                  <Text c="dimmed">Элемент отсутствует</Text>
                </div>
              )
            })}
          </Card>
        ))}
      </SubmitForm>
    </>
  )
}
