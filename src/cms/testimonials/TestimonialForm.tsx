/*
 * Edits one testimonial or writes a new one, depending on whether a testimonial is passed in. Both
 * ways go through the database function save_testimonial and then reload the site's content.
 * Changing the photo of a stored testimonial also removes the former file, after the new state has
 * been saved.
 */
import { Input, Rating, Textarea, TextInput } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { deleteFile } from '@/core/files/delete-file.ts'
import { PICTURES } from '@/core/files/file-rules.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import type { FilePlace } from '@/core/files/upload.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { unwrap } from '@/core/writing/write.ts'
import { SITE_CONTENT_KEY } from '../content.ts'
import { MOST_STARS, type Testimonial } from './testimonials.ts'

/**
 * Uploading and deleting share this place, so a replaced photo is looked for where it was put. The
 * two messages must follow the spread, or those of PICTURES would win.
 */
export const PHOTOS: FilePlace = {
  bucket: 'gallery',
  folder: 'testimonials',
  rules: {
    ...PICTURES,
    wrongKind: 'Можно загружать только изображения',
    tooLarge: 'Размер файла не должен превышать 5MB',
  },
  longestSide: 800,
}

/**
 * Begins with full stars, so a new testimonial has a rating even if nobody touches the stars.
 */
const EMPTY = { name: '', text: '', image: '', rating: MOST_STARS }

interface TestimonialFormProps {
  /** Without one a new one is written. */
  testimonial?: Testimonial
  /**
   * The form for a new testimonial can do without it: it empties itself and stays open for the
   * next one.
   */
  onDone?: () => void
  onCancel?: () => void
}

export function TestimonialForm({ testimonial, onDone, onCancel }: TestimonialFormProps) {
  // The position tells the form which record it holds. After saving, a new testimonial gives way
  // to EMPTY, while an edited one has nothing to reset to.
  const form = useSubmitForm({
    of: testimonial?.position,
    stored: testimonial
      ? {
          name: testimonial.name,
          text: testimonial.text,
          image: testimonial.image,
          rating: testimonial.rating,
        }
      : EMPTY,
    afterwards: testimonial ? undefined : EMPTY,
    // An edit sends just the changed fields and the position they belong to. A new testimonial has
    // no position yet, so it sends all its values with the id that the form hands over.
    async submit(changes, values, id) {
      await unwrap(
        backendClient.rpc(
          'save_testimonial',
          testimonial
            ? { p_changes: changes, p_position: testimonial.position }
            : { p_changes: values, p_id: id },
        ),
      )
      // Until the change was stored, the site still showed the old photo.
      if (testimonial && 'image' in changes) await deleteFile(testimonial.image, PHOTOS)
    },
    reloads: [SITE_CONTENT_KEY],
    done: ['Успешно', testimonial ? 'Отзыв обновлен' : 'Отзыв создан'],
    failed: 'Не удалось сохранить отзыв',
    onDone,
  })
  // Saving is blocked until something differs from the stored values. The stars report a number
  // instead of an input event, so they set the rating directly.
  return (
    <SubmitForm
      form={form}
      action={testimonial ? 'Сохранить изменения' : 'Добавить отзыв'}
      onCancel={onCancel}
      isBlocked={!form.isChanged}
    >
      <TextInput label="Имя" placeholder="Имя игрока" {...form.field('name', 100)} />
      <Input.Wrapper label="Рейтинг (1-5)" labelElement="div">
        <Rating size="lg" value={form.values.rating} onChange={(rating) => form.set({ rating })} />
      </Input.Wrapper>
      <Textarea label="Текст отзыва" placeholder="Отзыв игрока..." rows={4} {...form.field('text', 2000)} />
      <PictureField
        label="Фотография"
        ratio="1"
        invitation="Загрузить фото"
        addressPlaceholder="Или введите URL изображения"
        place={PHOTOS}
        done={['Успешно', 'Изображение загружено']}
        {...form.field('image')}
      />
    </SubmitForm>
  )
}
