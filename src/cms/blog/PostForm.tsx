/*
 * Writes a new article, or changes the one given as `post`. `useSubmitForm` holds the values and
 * hands `submit` both the changed fields and all of them. A new article is sent whole, with
 * defaults in its blank fields and the current day; an existing one sends only its changes,
 * together with the content it is believed to have in storage. Each successful change is noted in
 * `own`, which the next save consults before it writes.
 */
import { Switch, TagsInput, Textarea, TextInput } from '@mantine/core'
import dayjs from 'dayjs'
import { PictureField } from '@/core/files/PictureField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { toDateKey } from '@/ui/calendar/month.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { SITE_CONTENT_KEY } from '../content.ts'
import { changePost } from './actions.ts'
import { type BlogPost, NEW_POST, splitTags } from './posts.ts'

/** What an article gets where its author has left a field empty. */
const DEFAULTS = {
  author_role: 'Эксперт по покеру',
  author_avatar: '/assets/poker-avatar-8.png',
  image: '/demo/cards.jpg',
  read_time: '5 мин',
}

/**
 * A new form shows the reading time from the start, whereas the other defaults are filled in only
 * on saving.
 */
const EMPTY = { ...NEW_POST, read_time: DEFAULTS.read_time }

/**
 * Defaults are spread last and so win, but just for fields that are blank after trimming. An
 * `author_role` of two spaces becomes «Эксперт по покеру», while «Дилер» is filtered out of the
 * defaults and stays.
 */
const withDefaults = (post: typeof NEW_POST) => ({
  ...post,
  ...Object.fromEntries(
    Object.entries(DEFAULTS).filter(([field]) => !post[field as keyof typeof DEFAULTS].trim()),
  ),
})

/** The limit of an article: all of them are stored in one text, which their editors read as a whole. */
const LONGEST = 100_000

/**
 * Belongs to the module rather than the component, so what it notes outlasts a form that is closed
 * and opened again.
 */
const own = ownSaves<BlogPost>()

interface PostFormProps {
  /** Without one a new article is written. */
  post?: BlogPost
  /** Those of the blog's page. */
  texts: Readonly<Record<string, string>>
  onDone?: () => void
  onCancel?: () => void
}

export function PostForm({ post, texts, onDone, onCancel }: PostFormProps) {
  const form = useSubmitForm({
    of: post?.id,
    stored: { ...EMPTY, ...post },
    afterwards: post ? undefined : EMPTY,
    validate: { title: (title) => (title.trim() ? null : 'Введите заголовок') },
    async submit(changes, values, id) {
      if (!post) {
        // The day is set for drafts too, as `is_published` isn't looked at. The form has no field
        // for it, so later edits leave it as it is.
        const written = { ...withDefaults(values), published_at: toDateKey(dayjs()) }
        return changePost(texts, { id, changes: written, isNew: true })
      }
      // `post` may still be as it was before a save made from here. Comparing against its old
      // content could then make the editor's own last save look like somebody else's.
      const before = own.latestOf(post)
      await changePost(texts, { id: post.id, changes, seen: before.content })
      // Comes after the write: if `changePost` rejects, nothing is noted and the next attempt
      // starts from the same state. The noted article is the former one with the changes laid over
      // it, so a second save builds on the first.
      own.note(before, { ...before, ...changes })
    },
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', post ? 'Статья обновлена и сохранена' : 'Новая статья добавлена и сохранена'],
    failed: post ? 'Не удалось сохранить изменения' : 'Не удалось сохранить новую статью',
    onDone,
  })
  // A blank title blocks saving in both cases. An existing article must also differ from what is
  // stored, while a new one needs nothing beyond its title.
  return (
    <SubmitForm
      form={form}
      action={post ? 'Сохранить изменения' : 'Добавить статью'}
      onCancel={onCancel}
      isBlocked={!form.values.title.trim() || Boolean(post && !form.isChanged)}
    >
      <FieldRow least="14rem">
        <TextInput label="Заголовок" placeholder="Заголовок статьи" {...form.field('title', 200)} />
        <TextInput label="Время чтения" placeholder="5 мин" {...form.field('read_time', 20)} />
      </FieldRow>
      <PictureField
        label="Изображение статьи"
        invitation="Загрузить изображение"
        addressPlaceholder="https://example.com/photo.jpg"
        place={{ bucket: 'gallery', folder: 'blog' }}
        done={['Изображение загружено', 'Изображение успешно загружено в галерею']}
        {...form.field('image')}
      />
      <Textarea
        label="Краткое описание"
        placeholder="Краткое описание статьи для карточки..."
        rows={3}
        {...form.field('excerpt', 1000)}
      />
      <Textarea
        label="Полное содержание"
        description={'Пустая строка начинает абзац. Можно размечать и HTML: <b>жирный</b>, <img src="адрес">'}
        placeholder="Полный текст статьи..."
        rows={10}
        resize="vertical"
        {...form.field('content', LONGEST)}
      />
      <FieldRow least="14rem">
        <TextInput label="Автор" placeholder="Имя автора" {...form.field('author', 100)} />
        <TextInput label="Должность" placeholder="Должность автора" {...form.field('author_role', 100)} />
      </FieldRow>
      <PictureField
        label="Аватар автора (URL)"
        ratio="1"
        addressPlaceholder="https://example.com/avatar.jpg"
        place={{ bucket: 'gallery', folder: 'blog' }}
        {...form.field('author_avatar')}
      />
      <TagsInput
        size="md"
        label="Теги (через запятую)"
        placeholder="Стратегия, Покер, Анализ, ELO"
        splitChars={[',']}
        acceptValueOnBlur
        {...form.field('tags')}
        // The keyboards of phones tell of no comma, so it may stand within what was typed.
        onChange={(tags) => form.set({ tags: splitTags(tags) })}
      />
      <Switch label="Рекомендуемая статья" {...form.field('is_featured')} />
      <Switch label="Опубликована" {...form.field('is_published')} />
    </SubmitForm>
  )
}
