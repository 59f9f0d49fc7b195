/*
 * Manages the club's photos and its one video, which share a content type and are told apart by
 * their content keys. The main component splits the entries and passes them to three small forms:
 * one for the video link, one for a new photo, one for a photo's caption. Each form writes on its
 * own and names the club's content to be reloaded, and the new entries come back through the
 * store. An editing state holds which photo has its caption form open.
 */
import { Stack, TextInput } from '@mantine/core'
import { Images, Pencil, Trash2 } from 'lucide-react'
import {
  addClubContent,
  type ClubContentItem,
  changeClubContent,
  clubContentKey,
  orderAfter,
  saveClubContent,
} from '@/club/content.ts'
import { MAX_GALLERY_PHOTOS } from '@/club/gallery.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { keepPicture } from '@/core/files/kept-picture.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { StillCardGrid } from '@/ui/surfaces/StillCardGrid.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import classes from './GallerySection.module.css'
import type { ContentSectionProps } from './sections.ts'
import { useRemoveItem } from './use-remove-item.ts'

/**
 * Answers as a form's validator does: null when the address is accepted, otherwise the message to
 * show.
 */
const checkAddress = (address: string) => (safeLink(address) ? null : 'Адрес начинается с https://')

/** The club in pictures and one video, wherever they are stored. */
export default function ClubGalleryEditor({ club, store }: ContentSectionProps) {
  const items = store.getByType('gallery')
  // The prefix must stay the same as the one given to new photos further down, or they would be
  // missing from the grid. It also keeps the video out of the count against the limit.
  const photos = items.filter(({ content_key }) => content_key.startsWith('photo_'))
  const editing = useRecordEditing()
  const [remove] = useRemoveItem(club.id, 'Фото удалено')
  // The removal starts only after the dialog has been confirmed; declining it leaves the photo as
  // it is.
  const removePhoto = async (photo: ClubContentItem) => {
    const question = { title: 'Удалить фото?', text: photo.title ?? '', action: 'Удалить', danger: true }
    if (await confirm(question)) remove(photo)
  }
  // At the limit the form for a new photo is not drawn, and it returns once a photo has been
  // removed. A card drops its title while its caption is edited, as the form then shows the same
  // text.
  return (
    <Stack gap="lg">
      <SectionHeading
        title="Галерея клуба"
        caption={`${photos.length}/${MAX_GALLERY_PHOTOS} фото · Отображается в сайдбаре страницы клуба`}
      />
      <Card>
        <VideoForm clubId={club.id} stored={items.find(({ content_key }) => content_key === 'video_url')} />
      </Card>
      {photos.length < MAX_GALLERY_PHOTOS && (
        <Card>
          <NewPhotoForm clubId={club.id} photos={photos} />
        </Card>
      )}
      {photos.length ? (
        <section className={classes.photos} aria-label="Фотографии">
          <StillCardGrid items={photos} minWidth="10rem">
            {(photo) => (
              <Card
                title={editing.isEdited(photo.id) ? undefined : photo.title || 'Без подписи'}
                cover={
                  <div className={classes.frame}>
                    <StorageImage
                      src={safeLink(photo.content_value, location.href)}
                      alt={photo.title || 'Фото'}
                      fallback="Фото"
                    />
                    <div className={classes.tools}>
                      <RowActions
                        of={photo.title || 'Фото'}
                        actions={[
                          { label: 'Изменить подпись', icon: Pencil, run: () => editing.edit(photo.id) },
                          { label: 'Удалить', icon: Trash2, run: () => removePhoto(photo) },
                        ]}
                      />
                    </div>
                  </div>
                }
              >
                {editing.isEdited(photo.id) && (
                  <CaptionForm clubId={club.id} photo={photo} onClose={editing.close} />
                )}
              </Card>
            )}
          </StillCardGrid>
        </section>
      ) : (
        <EmptyState
          icon={Images}
          title="Нет фотографий"
          text="Добавьте фотографии, чтобы показать атмосферу вашего клуба"
        />
      )}
    </Stack>
  )
}

/**
 * The stored entry is undefined until a video has been saved, and the field then starts empty.
 */
function VideoForm({ clubId, stored }: { clubId: string; stored: ClubContentItem | undefined }) {
  const form = useSubmitForm({
    stored: { video: stored?.content_value ?? '' },
    validate: { video: (video) => (video.trim() ? checkAddress(video) : null) },
    // The content key is fixed, since the club has a single video and this is the key by which it
    // is looked up above. A blank field passes validation and is saved as an empty string, which
    // is how the link is taken away.
    submit: (_, { video }) =>
      saveClubContent(clubId, [
        {
          content_type: 'gallery',
          content_key: 'video_url',
          content_value: video.trim(),
          title: 'Видео клуба',
        },
      ]),
    reloads: [clubContentKey(clubId)],
    done: 'Ссылка на видео сохранена',
    failed: 'Ошибка сохранения',
  })
  return (
    <SubmitForm form={form} action="Сохранить ссылку" isBlocked={!form.isChanged}>
      <TextInput
        label="Ссылка на видео (YouTube / VK)"
        description="Видео будет отображаться над фотографиями в галерее клуба"
        placeholder="https://…"
        inputMode="url"
        {...form.field('video', 1000)}
      />
    </SubmitForm>
  )
}

/**
 * Serves both as the starting values and as those after a save, so the form is empty again for the
 * next photo.
 */
const NO_PHOTO = { url: '', title: '' }

function NewPhotoForm({ clubId, photos }: { clubId: string; photos: readonly ClubContentItem[] }) {
  // Two sorts of address are accepted: one that begins with a slash, and one that passes the link
  // check.
  const form = useSubmitForm({
    stored: NO_PHOTO,
    afterwards: NO_PHOTO,
    // A file from the device has an address on this server.
    validate: { url: (url) => (url.startsWith('/') ? null : checkAddress(url)) },
    // The picture is awaited while the entry's fields are being put together, so the entry is
    // added only after that has succeeded. If it fails, the error ends the submit and no entry
    // without a picture is made. The time in the key tells photos apart, and the order puts the
    // new one after those shown.
    submit: async (_, { url, title }, id) =>
      addClubContent(clubId, id, {
        content_type: 'gallery',
        content_key: `photo_${backendNow()}`,
        content_value: await keepPicture(url.trim()),
        title: title.trim(),
        sort_order: orderAfter(photos),
      }),
    reloads: [clubContentKey(clubId)],
    done: 'Фото добавлено',
    failed: 'Ошибка добавления',
  })
  // The address alone decides whether the button works, since a caption is optional. With three
  // photos stored, the button's count begins with 3, so it tells what is there already and not the
  // number of the photo being added.
  return (
    <SubmitForm
      form={form}
      action={`Добавить фото (${photos.length}/${MAX_GALLERY_PHOTOS})`}
      isBlocked={!form.values.url.trim()}
    >
      <PictureField
        label="Фотография"
        ratio="4 / 3"
        addressPlaceholder="URL фотографии (https://...)"
        place={{ bucket: 'club-pwa-icons', folder: clubId, prefix: 'photo' }}
        {...form.field('url')}
      />
      <TextInput label="Подпись" placeholder="Подпись (необязательно)" {...form.field('title', 200)} />
    </SubmitForm>
  )
}

interface CaptionFormProps {
  clubId: string
  photo: ClubContentItem
  onClose: () => void
}

/**
 * Stands inside the photo's card and is closed by the editing state of the gallery, both on cancel
 * and after a save.
 */
function CaptionForm({ clubId, photo, onClose }: CaptionFormProps) {
  const form = useSubmitForm({
    of: photo.id,
    stored: { title: photo.title ?? '' },
    // Sends the caption alone, so the picture, key and order stay as they are. A caption of spaces
    // is saved as an empty string, and the card then shows its text for a photo without one.
    submit: (_, { title }) => changeClubContent(photo.id, { title: title.trim() }),
    reloads: [clubContentKey(clubId)],
    done: 'Подпись обновлена',
    failed: 'Не удалось изменить подпись',
    onDone: onClose,
  })
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      <TextInput label="Подпись" placeholder="Подпись" data-autofocus {...form.field('title', 200)} />
    </SubmitForm>
  )
}
