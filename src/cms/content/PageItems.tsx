/*
 * Lists the texts of one page as separate records, each of which is added, changed and deleted by
 * itself. `useRecordEditing` holds which record is open: its `isNew` state puts an empty
 * `ContentItemForm` above the list, and `RecordList` uses the same object for changing an existing
 * one. Unlike the cards under `ItemsForm`, nothing here is collected for a common save.
 */
import { Badge, Button, Group, Stack } from '@mantine/core'
import { Plus } from 'lucide-react'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { type CmsContentItem, SITE_CONTENT_KEY } from '../content.ts'
import { ContentItemForm } from './ContentItemForm.tsx'
import { ContentValue, SampleBadge } from './ContentValue.tsx'

/**
 * Passed to the form both for a new text and for an existing one, so the two read alike; `created`
 * is the message for the first case.
 */
const WORDS = {
  key: 'hero_new_element',
  value: 'Содержимое',
  placeholder: 'Введите содержимое...',
  rows: 4,
  active: 'Активен',
  created: 'Контент создан',
}

/** Every text of a page by itself, hidden ones too. */
export function PageItems({ page, items }: { page: string; items: readonly CmsContentItem[] }) {
  // Shared by the button, the new card and the list. Both forms get `editing.close`, so closing
  // either ends the editing state they have in common.
  const editing = useRecordEditing()
  // Reloads everything under the site content key, since other views read these records too.
  // `RecordList` asks its question with `removeQuestion`, so no `confirm` is called here.
  const [remove] = useRemoval('cms_content', {
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', 'Контент удален'],
    failed: 'Не удалось удалить контент',
  })
  // The form for a new text stands outside the check for an empty list, so the first text can be
  // added while the list has nothing to show.
  return (
    <Stack gap="lg">
      <SectionHeading
        title="Управление контентом главной страницы"
        caption="Добавление и редактирование элементов контента"
      >
        <Button leftSection={<Plus size={18} />} onClick={() => editing.add()}>
          Добавить элемент
        </Button>
      </SectionHeading>
      {editing.isNew && (
        <Card>
          <ContentItemForm page={page} items={items} words={WORDS} onClose={editing.close} />
        </Card>
      )}
      {items.length ? (
        <RecordList
          records={items}
          editing={editing}
          nameOf={({ content_key }) => content_key}
          captionOf={({ content_type, is_active, is_sample }) => (
            <Group gap="xs">
              <Badge variant="default">{content_type}</Badge>
              <Badge variant={is_active ? 'default' : 'filled'} color="danger">
                {is_active ? 'Активен' : 'Неактивен'}
              </Badge>
              {is_sample && <SampleBadge />}
            </Group>
          )}
          form={(item) => (
            <ContentItemForm page={page} items={items} words={WORDS} item={item} onClose={editing.close} />
          )}
          onRemove={remove}
          removeQuestion="Вы уверены, что хотите удалить этот контент?"
        >
          {(item) => <ContentValue item={item} empty="Нет содержимого" />}
        </RecordList>
      ) : (
        <EmptyState
          title="Нет дополнительных элементов контента"
          text="Используйте кнопку «Добавить элемент» выше"
        />
      )}
    </Stack>
  )
}
