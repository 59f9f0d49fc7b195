/*
 * Shows the texts of one page as cards, with a form for adding another, and lets each card switch
 * between reading and editing. Typing and the visibility switch go into the shared `ItemsForm` and
 * reach the backend when that form is submitted. Deletion is different: it runs at once, after a
 * question, and must then clear the card's edits from the form. The cards keep no copy of a text
 * themselves; they draw the items the form has already merged with its changes.
 */
import { Badge, Button, Group, Progress, Stack, Switch, Text, Textarea } from '@mantine/core'
import { Eye, type LucideIcon, Pencil, Plus, Trash2 } from 'lucide-react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useLasting } from '@/ui/dialogs/left.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { type CmsContentItem, SITE_CONTENT_KEY } from '../content.ts'
import { ContentItemForm } from './ContentItemForm.tsx'
import { ContentValue, MONOSPACE, SampleBadge } from './ContentValue.tsx'
import { CONTENT_TYPES } from './content-types.ts'
import { describeItem } from './describe-item.ts'
import type { ItemsForm } from './use-items-form.ts'

interface PageContentCardProps {
  page: string
  label: string
  icon: LucideIcon
  /**
   * Come from `form.current`, so they already carry unsaved values and may include a text that was
   * deleted elsewhere while it was being changed here.
   */
  items: readonly CmsContentItem[]
  /** How many of them visitors see. */
  active: number
  /**
   * The same form for every page, so `isChanged` also unlocks the save button here when the edit
   * was made on another tab.
   */
  form: ItemsForm
}

/** The texts of one page: each is read as it is shown, and changed in its place. */
export function PageContentCard({ page, label, icon: Icon, items, active, form }: PageContentCardProps) {
  // The page is part of the name, so that an open form for adding on one tab isn't taken for that
  // of another.
  const [isAdding, setIsAdding] = useLasting(`adds to ${page}`, false)
  return (
    <Stack gap="lg">
      <SectionHeading
        title={
          <Group component="span" gap="xs">
            <Icon size={20} aria-hidden /> Контент: {label}
          </Group>
        }
      >
        <Button variant="default" leftSection={<Plus size={18} />} onClick={() => setIsAdding(true)}>
          Добавить
        </Button>
      </SectionHeading>
      {items.length > 0 && <ContentStatsLine active={active} total={items.length} />}
      {isAdding && (
        <Card title="Новый элемент контента">
          <ContentItemForm page={page} items={items} onClose={() => setIsAdding(false)} />
        </Card>
      )}
      {items.length ? (
        <SubmitForm form={form} action="Сохранить" isBlocked={!form.isChanged}>
          {items.map((item) => (
            <ItemCard key={item.id} item={item} form={form} />
          ))}
        </SubmitForm>
      ) : (
        <EmptyState icon={Icon} title="Нет элементов контента для этой страницы">
          <Button onClick={() => setIsAdding(true)}>Добавить первый элемент</Button>
        </EmptyState>
      )}
    </Stack>
  )
}

/**
 * Needs a `total` above zero, or the division gives NaN; the card leaves the line out for a page
 * without texts. With 3 of 8 active the bar stands at 38, rounded from 37.5.
 */
const ContentStatsLine = ({ active, total }: { active: number; total: number }) => (
  <div>
    <Progress value={Math.round((active / total) * 100)} color="live" aria-hidden />
    <Text c="dimmed" size="sm">
      {active}/{total} активных
    </Text>
  </div>
)

/**
 * The switch and the textarea are controlled by `item`: a change goes to the form, comes back
 * through `form.current` and is drawn from there.
 */
function ItemCard({ item, form }: { item: CmsContentItem; form: ItemsForm }) {
  // Named after the record's id, so each card remembers its own mode.
  const [isEditing, setIsEditing] = useLasting(`edits ${item.id}`, false)
  const [remove] = useRemoval('cms_content', {
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', 'Элемент контента удален'],
    failed: 'Не удалось удалить контент',
  })
  // The order matters: ask, remove, then reset, and the reset happens only if the removal reports
  // success. Without it, edits to the deleted text would stay in the form, which keeps deleted
  // texts that have changes, and the next save would create it again. After a refusal or a failure
  // the edits remain.
  const askAndRemove = async () => {
    // `item` holds the typed value, so for the blog the question counts the articles of the
    // unsaved text.
    const question = { title: 'Удалить этот элемент контента?', text: describeItem(item), action: 'Удалить' }
    if ((await confirm({ ...question, danger: true })) && (await remove(item))) form.reset(item)
  }
  const { label, icon: Icon } =
    CONTENT_TYPES.find(({ value }) => value === item.content_type) ?? CONTENT_TYPES[0]
  // Markup and JSON get six rows and a monospace font; other types start with one row and grow.
  const isLong = item.content_type === 'html' || item.content_type === 'json'
  return (
    <Card
      title={item.content_key}
      caption={
        <>
          <Badge variant="default" leftSection={<Icon size={12} aria-hidden />}>
            {label}
          </Badge>{' '}
          {item.is_sample && <SampleBadge />}
          {formatDateTime(item.updated_at)}
        </>
      }
      actions={
        <>
          <Switch
            label={item.is_active ? 'Активен' : 'Скрыт'}
            checked={item.is_active}
            onChange={({ currentTarget }) => form.show(item, currentTarget.checked)}
          />
          <RowActions
            of={item.content_key}
            actions={[
              {
                label: isEditing ? 'Посмотреть' : 'Изменить',
                icon: isEditing ? Eye : Pencil,
                // Switches the view and nothing else: what was typed stays in the form, so the
                // reading view previews it before it is saved.
                run: () => setIsEditing(!isEditing),
              },
              { label: 'Удалить', icon: Trash2, run: askAndRemove },
            ]}
          />
        </>
      }
    >
      {form.isGone(item) && <Text c="warning">Кто-то удалил этот текст. Сохранение вернёт его.</Text>}
      {isEditing ? (
        <Textarea
          aria-label={item.content_key}
          autosize
          minRows={isLong ? 6 : 1}
          styles={isLong ? MONOSPACE : undefined}
          value={item.content_value ?? ''}
          onChange={({ currentTarget }) => form.write(item, currentTarget.value)}
        />
      ) : (
        <ContentValue item={item} />
      )}
    </Card>
  )
}
