import { Switch, TagsInput, Textarea, TextInput } from '@mantine/core'
import dayjs from 'dayjs'
import { PictureField } from '@/core/files/PictureField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { toDateKey } from '@/ui/calendar/month.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { formatNumber } from '@/ui/text/format.ts'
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

const EMPTY = { ...NEW_POST, read_time: DEFAULTS.read_time }

const withDefaults = (post: typeof NEW_POST) => ({
  ...post,
  ...Object.fromEntries(
    Object.entries(DEFAULTS).filter(([field]) => !post[field as keyof typeof DEFAULTS].trim()),
  ),
})

/** The limit of an article: all of them are stored in one text, which their editors read as a whole. */
const LONGEST = 100_000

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
    stored: { ...EMPTY, ...post },
    afterwards: post ? undefined : EMPTY,
    validate: {
      title: (title) => (title.trim() ? null : 'Введите заголовок'),
      content: ({ length }) =>
        length > LONGEST
          ? `Текст не поместился: здесь не больше ${formatNumber(LONGEST)} знаков. Картинки вставляйте адресом`
          : null,
    },
    submit: (changes, values, id) =>
      changePost(
        texts,
        post
          ? { id: post.id, changes, seen: post.content }
          : { id, changes: { ...withDefaults(values), published_at: toDateKey(dayjs()) }, isNew: true },
      ),
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', post ? 'Статья обновлена и сохранена' : 'Новая статья добавлена и сохранена'],
    failed: post ? 'Не удалось сохранить изменения' : 'Не удалось сохранить новую статью',
    onDone,
  })
  return (
    <SubmitForm
      form={form}
      action={post ? 'Сохранить изменения' : 'Добавить статью'}
      onCancel={onCancel}
      isBlocked={!form.values.title.trim() || Boolean(post && !form.isChanged)}
    >
      <FieldRow least="14rem">
        <TextInput
          label="Заголовок"
          placeholder="Заголовок статьи"
          maxLength={200}
          {...form.field('title')}
        />
        <TextInput label="Время чтения" placeholder="5 мин" maxLength={20} {...form.field('read_time')} />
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
        maxLength={1000}
        {...form.field('excerpt')}
      />
      <Textarea
        label="Полное содержание"
        description={'Пустая строка начинает абзац. Можно размечать и HTML: <b>жирный</b>, <img src="адрес">'}
        placeholder="Полный текст статьи..."
        // One more than fits, so that a cut text is noticed.
        maxLength={LONGEST + 1}
        rows={10}
        resize="vertical"
        {...form.field('content')}
      />
      <FieldRow least="14rem">
        <TextInput label="Автор" placeholder="Имя автора" maxLength={100} {...form.field('author')} />
        <TextInput
          label="Должность"
          placeholder="Должность автора"
          maxLength={100}
          {...form.field('author_role')}
        />
        <TextInput
          label="Аватар автора (URL)"
          placeholder="https://example.com/avatar.jpg"
          maxLength={500}
          {...form.field('author_avatar')}
        />
      </FieldRow>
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
