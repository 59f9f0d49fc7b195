/*
 * Publishes and edits the club's posts, which are stored under two content types and shown as one
 * list. The same form stands at the top for a new post and inside the list for an existing one;
 * whether it is given a post decides between adding and changing. Saving names the club's content
 * to be reloaded, from which the list is built again.
 */
import { Badge, Group, Stack, Switch, Text, TextInput } from '@mantine/core'
import { Link, Newspaper, Pin } from 'lucide-react'
import { addClubContent, changeClubContent, clubContentKey, orderAfter } from '@/club/content.ts'
import { type ClubPost, newsOf, POST_KINDS, SHOWN_NEWS } from '@/club/news.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { CountedInput } from '@/core/forms/CountedInput.tsx'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { ChoiceField } from '@/ui/inputs/ChoiceField.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import type { ContentSectionProps } from './sections.ts'
import { useRemoveItem } from './use-remove-item.ts'

/**
 * Object.entries gives its keys as plain strings, so the cast restores the type that the form's
 * field expects.
 */
const KINDS = Object.entries(POST_KINDS).map(([value, { label }]) => ({
  value: value as ClubPost['kind'],
  label,
}))

/** What the club has to tell its players, and the form for the next post. */
export default function ClubNewsEditor({ club, store }: ContentSectionProps) {
  const posts = newsOf(store.getByType)
  const editing = useRecordEditing()
  const [remove] = useRemoveItem(club.id)
  // A new post's order is worked out over both content types, because they share one list;
  // counting one of them could place it among older posts of the other. The caption about what
  // players see appears only when there are more posts than they are shown: at exactly the limit
  // it stays away.
  return (
    <Stack gap="lg">
      <Card title="Новая запись" level={2}>
        <PostForm
          clubId={club.id}
          order={orderAfter([...store.getByType('announcement'), ...store.getByType('news')])}
        />
      </Card>
      {posts.length ? (
        <SectionHeading
          title={`Опубликовано — ${posts.length}`}
          caption={posts.length > SHOWN_NEWS && `Игроки видят первые ${SHOWN_NEWS}`}
        />
      ) : (
        <EmptyState
          icon={Newspaper}
          title="Публикаций пока нет"
          text="Создайте первый анонс или новость выше"
        />
      )}
      <RecordList
        records={posts}
        editing={editing}
        nameOf={({ title }) => title ?? ''}
        captionOf={({ kind, isPinned, link }) => (
          <Group gap="sm">
            <Badge color={POST_KINDS[kind].color}>{POST_KINDS[kind].label}</Badge>
            {isPinned && (
              <span>
                <Pin size={14} aria-hidden /> Закреплено
              </span>
            )}
            {link && (
              <span>
                <Link size={14} aria-hidden /> Ссылка
              </span>
            )}
          </Group>
        )}
        formTitle="Редактировать запись"
        form={(post) => <PostForm clubId={club.id} post={post} order={post.order} onDone={editing.close} />}
        onRemove={remove}
        removeQuestion="Удалить запись?"
      >
        {({ text }) => text && <Text lineClamp={2}>{text}</Text>}
      </RecordList>
    </Stack>
  )
}

interface PostFormProps {
  clubId: string
  /**
   * Absent in the form at the top, which makes a new post.
   */
  post?: ClubPost
  order: number
  /**
   * Given only when editing, where it closes the form. The form at the top stays open and is
   * emptied instead.
   */
  onDone?: () => void
}

const EMPTY_NEWS_FORM = {
  kind: 'announcement' as ClubPost['kind'],
  title: '',
  text: '',
  link: '',
  isPinned: false,
}

function PostForm({ clubId, post, order, onDone }: PostFormProps) {
  // Missing texts of a stored post become empty strings, so the inputs have a string to work with.
  // After a save, a new post's form goes back to the empty values, while an edited post sets none.
  const form = useSubmitForm({
    of: post?.id,
    stored: post
      ? { ...post, title: post.title ?? '', text: post.text ?? '', link: post.link ?? '' }
      : EMPTY_NEWS_FORM,
    afterwards: post ? undefined : EMPTY_NEWS_FORM,
    validate: {
      // A title of spaces is refused here, and the button is blocked for it too.
      title: (title) => (title.trim() ? null : 'Введите заголовок'),
      // The link is optional, so a blank one passes before the address is looked at.
      link: (link) => (!link.trim() || safeLink(link) ? null : 'Адрес начинается с https://'),
    },
    // All the fields are sent, not just the changed ones, because the pin and the link live
    // together in one object and have to be written as a whole. A blank link adds no url: a pinned
    // post without a link gets pinned: true and nothing else. A blank text becomes null.
    submit: (_, { kind, title, text, link, isPinned }, id) => {
      const item = {
        content_type: kind,
        title: title.trim(),
        content_value: text.trim() || null,
        meta_data: { pinned: isPinned, ...(link.trim() && { url: link.trim() }) },
      }
      // The key and order are given once, when a post is added. Changing it leaves both alone,
      // even if its kind is switched, so an edited post keeps its order value.
      return post
        ? changeClubContent(post.id, item)
        : addClubContent(clubId, id, { ...item, content_key: `post_${backendNow()}`, sort_order: order })
    },
    reloads: [clubContentKey(clubId)],
    done: post ? 'Запись обновлена' : 'Запись добавлена',
    failed: 'Не удалось сохранить запись',
    onDone,
  })
  // The lengths passed to the counted fields, 120 for the title and 800 for the text, are set here
  // and not in the validation above.
  return (
    <SubmitForm
      form={form}
      action={post ? 'Обновить запись' : 'Добавить запись'}
      busyAction="Сохранение..."
      onCancel={onDone}
      isBlocked={!form.values.title.trim()}
    >
      <ChoiceField label="Тип публикации" options={KINDS} {...form.field('kind')} />
      <CountedInput
        label="Заголовок"
        withAsterisk
        placeholder="Турнир выходного дня — регистрация открыта!"
        {...form.counted('title', 120)}
      />
      <CountedInput
        label="Текст"
        placeholder="Подробности, условия, расписание..."
        rows={4}
        {...form.counted('text', 800)}
      />
      <TextInput
        label="Ссылка (необязательно)"
        description="Отображается под записью как «Подробнее»"
        placeholder="https://..."
        inputMode="url"
        {...form.field('link', 500)}
      />
      <Switch
        label="Закрепить"
        description="Показывать первой в списке новостей"
        {...form.field('isPinned')}
      />
    </SubmitForm>
  )
}
