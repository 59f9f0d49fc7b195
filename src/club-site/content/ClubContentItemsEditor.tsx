/*
 * Edits any kind of content that is a plain list of titled texts; the section it is opened for
 * decides the kind. One shared editing state says whether a new entry or an existing one is open,
 * and the same form component serves both. Saving names the club's content to be reloaded and
 * closes the form through that state, and the list is then drawn from the store again.
 */
import { Badge, Button, Group, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core'
import { Plus } from 'lucide-react'
import {
  addClubContent,
  type ClubContentItem,
  type ContentType,
  changeClubContent,
  clubContentKey,
  orderAfter,
} from '@/club/content.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ContentSectionProps } from './sections.ts'
import { useRemoveItem } from './use-remove-item.ts'

/** Texts of one kind that stand one below the other on the page about the club: rules, questions, values. */
export default function ClubContentItemsEditor({ club, store, section }: ContentSectionProps) {
  // The cast is not checked at run time: this screen fits only sections whose id is itself a
  // content type.
  const type = section.id as ContentType
  const items = store.getByType(type)
  const editing = useRecordEditing()
  const [remove] = useRemoveItem(club.id)
  // Called without an item it makes the form for a new entry. The position is worked out from the
  // entries present at this render, so a new one goes after them.
  const form = (item?: ClubContentItem) => (
    <ItemForm clubId={club.id} type={type} item={item} position={orderAfter(items)} onClose={editing.close} />
  )
  // Placed in the heading when there are entries and in the empty state when there are none. While
  // the first entry is being written it is in neither, as its form is already open.
  const addButton = (
    <Button leftSection={<Plus size={18} />} onClick={() => editing.add()}>
      Добавить
    </Button>
  )
  // The number before a title is the entry's place counted from one and padded to two digits:
  // index 0 shows 01, index 11 shows 12. Hidden entries are counted as well, and carry a badge.
  return (
    <Stack gap="lg">
      <SectionHeading title={section.label} caption={section.description}>
        {items.length > 0 && addButton}
      </SectionHeading>
      {editing.isNew && <Card>{form()}</Card>}
      {!items.length && !editing.isNew && (
        <EmptyState icon={section.icon} title="Нет элементов" text="Пока игроки видят обычные тексты клубов.">
          {addButton}
        </EmptyState>
      )}
      <RecordList
        records={items}
        editing={editing}
        nameOf={({ title }) => title || '(без заголовка)'}
        titleOf={(item) => (
          <Group gap="sm" wrap="nowrap">
            <Text span className="figures" c="dimmed" flex="none">
              {String(items.indexOf(item) + 1).padStart(2, '0')}
            </Text>
            {item.title || '(без заголовка)'}
            {!item.is_active && (
              <Badge variant="filled" color="gray" flex="none">
                Скрыто
              </Badge>
            )}
          </Group>
        )}
        form={form}
        onRemove={remove}
        removeQuestion="Удалить?"
      >
        {({ content_value }) => content_value && <Text lineClamp={2}>{content_value}</Text>}
      </RecordList>
    </Stack>
  )
}

const LABELS = {
  title: { label: 'Заголовок', placeholder: 'Введите заголовок...' },
  text: { label: 'Содержание', placeholder: 'Введите текст...' },
}
const QUESTION_LABELS = {
  title: { label: 'Вопрос', placeholder: 'Введите вопрос...' },
  text: { label: 'Ответ', placeholder: 'Введите ответ...' },
}
const ONE_LINE = 'Игроки видят его, только если нет заголовка'
/** Which part of an entry players see, where they don't see all of it. */
const HINTS: Partial<Record<ContentType, string>> = {
  mission: 'Игроки видят содержание первой записи',
  values: ONE_LINE,
  features: ONE_LINE,
}

interface ItemFormProps {
  clubId: string
  type: ContentType
  /**
   * Absent for a new entry; its presence is what switches the form from adding to changing.
   */
  item?: ClubContentItem
  /** Where a new one stands. */
  position: number
  onClose: () => void
}

function ItemForm({ clubId, type, item, position, onClose }: ItemFormProps) {
  // Questions and answers have the same two fields as other kinds, so only the wording differs.
  const labels = type === 'qa' ? QUESTION_LABELS : LABELS
  // A new entry starts empty and active, so players can see it unless the switch is turned off
  // before saving.
  const form = useSubmitForm({
    of: item?.id,
    stored: {
      title: item?.title ?? '',
      content_value: item?.content_value ?? '',
      is_active: item?.is_active ?? true,
    },
    // An existing entry receives just the changed fields and keeps its key and place. A new one
    // has nothing stored yet, so all values go along with its type, place and a key made from type
    // and time: values at time 5 would become values_5.
    submit: (changes, values, id) =>
      item
        ? changeClubContent(item.id, changes)
        : addClubContent(clubId, id, {
            ...values,
            content_type: type,
            content_key: `${type}_${backendNow()}`,
            sort_order: position,
          }),
    reloads: [clubContentKey(clubId)],
    done: 'Сохранено',
    failed: 'Ошибка сохранения',
    onDone: onClose,
  })
  // Either part alone is enough to save, but two blank ones are not, and spaces count as blank. An
  // existing entry must also differ from what is stored.
  const { title, content_value } = form.values
  return (
    <SubmitForm
      form={form}
      action="Сохранить"
      onCancel={onClose}
      isBlocked={(!title.trim() && !content_value.trim()) || (item && !form.isChanged)}
    >
      <TextInput {...labels.title} {...form.field('title', 500)} />
      <Textarea
        {...labels.text}
        description={HINTS[type]}
        rows={3}
        autosize
        {...form.field('content_value', 5000)}
      />
      <Switch label="Активно" {...form.field('is_active')} />
    </SubmitForm>
  )
}
