/*
 * Edits one picture record, or a new one if no item is given. That single distinction decides the
 * starting values, the kind of write, the button's caption and the message. The image itself goes
 * through `PictureField`, and the form stores just its address in `image_url`.
 */
import { Select, Switch, Textarea, TextInput } from '@mantine/core'
import { MEGABYTE, PICTURES } from '@/core/files/file-rules.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { GALLERY_CATEGORIES } from './categories.ts'
import { addPictures, type CmsGalleryItem, changePicture, GALLERY_KEY } from './queries.ts'

/**
 * The spread comes first, so the limit and the two messages replace those of the general picture
 * rules while the rest is kept. The hint under the field and `tooLarge` repeat the limit in words
 * and must change with it.
 */
const PHOTOS = {
  ...PICTURES,
  largest: 50 * MEGABYTE,
  wrongKind: 'Выберите файл изображения',
  tooLarge: 'Размер файла не должен превышать 50MB',
}

interface PictureFormProps {
  /** Without one a new picture is added. */
  item?: CmsGalleryItem
  /**
   * Called on cancelling and also after a successful save.
   */
  onClose: () => void
}

export function PictureForm({ item, onClose }: PictureFormProps) {
  // A new picture starts in `general`, active and not featured. The title is checked after
  // trimming, so three spaces count as no title.
  const form = useSubmitForm({
    of: item?.id,
    stored: {
      title: item?.title ?? '',
      category: item?.category ?? 'general',
      image_url: item?.image_url ?? '',
      description: item?.description ?? '',
      is_featured: item?.is_featured ?? false,
      is_active: item?.is_active ?? true,
    },
    validate: { title: (title) => (title.trim() ? null : 'Введите название') },
    // An existing picture is sent its changed columns alone, which leaves the others as they are
    // in the table. A new one needs all values and takes the id the form supplies.
    submit: (changes, values, id) =>
      item ? changePicture(item.id, changes) : addPictures([{ ...values, id }]),
    reloads: [GALLERY_KEY],
    done: ['Успешно', item ? 'Изображение обновлено' : 'Изображение добавлено'],
    failed: 'Не удалось сохранить изображение',
    onDone: onClose,
  })
  // Saving needs an image address in either case, and for an existing picture also a change; a new
  // one isn't held back for being unchanged.
  return (
    <SubmitForm
      form={form}
      action={item ? 'Обновить' : 'Сохранить'}
      onCancel={onClose}
      isBlocked={!form.values.image_url || (item && !form.isChanged)}
    >
      <FieldRow least="14rem">
        <TextInput label="Название" placeholder="Название изображения" {...form.field('title', 200)} />
        <Select
          label="Категория"
          data={[...GALLERY_CATEGORIES]}
          allowDeselect={false}
          {...form.field('category')}
        />
      </FieldRow>
      <PictureField
        label="Изображение"
        hint="PNG, JPG, WEBP до 50MB"
        addressPlaceholder="URL изображения или загрузите файл"
        place={{ bucket: 'gallery', folder: 'gallery', rules: PHOTOS }}
        done={['Успешно', 'Изображение загружено']}
        {...form.field('image_url')}
      />
      <Textarea label="Описание" placeholder="Описание..." rows={3} {...form.field('description', 1000)} />
      <Switch label="Рекомендуемое" {...form.field('is_featured')} />
      <Switch label="Активно" {...form.field('is_active')} />
    </SubmitForm>
  )
}
