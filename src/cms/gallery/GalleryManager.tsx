/*
 * Shows the gallery's pictures as cards and opens one dialog for both adding and changing them.
 * `GalleryManager` holds the query and the dialog's state, while each `PictureCard` deletes its
 * own picture and passes a wish to edit upwards. Writes name `GALLERY_KEY` for reloading, so the
 * list is refreshed from the backend and not patched here. An empty gallery also offers a set of
 * samples to begin with.
 */
import { Badge, Button, Group, Stack, Text } from '@mantine/core'
import { ImageOff, Images, Pencil, Plus, Trash2 } from 'lucide-react'
import { resolveGalleryUrl } from '@/core/content/gallery.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { StillCardGrid } from '@/ui/surfaces/StillCardGrid.tsx'
import { GALLERY_CATEGORIES, SAMPLE_GALLERY_ITEMS } from './categories.ts'
import classes from './GalleryManager.module.css'
import { PictureForm } from './PictureForm.tsx'
import { addPictures, type CmsGalleryItem, GALLERY_KEY, useGalleryItems } from './queries.ts'

/** The pictures of the platform's gallery. */
export default function GalleryManager() {
  const query = useGalleryItems()
  // With a subject the dialog edits that picture; opened without one, as `add` does, it creates a
  // new one.
  const editor = useDialog<CmsGalleryItem>('picture')
  // The picture as it is now: somebody else may have changed it since the form was opened.
  const edited = asListed(query.data ?? [], editor.subject)
  // The samples carry no id, so each run would insert them anew. The button stands only in the
  // empty state and shows itself as loading while the write runs.
  const [addSamples, isAddingSamples] = useWrite(() => addPictures(SAMPLE_GALLERY_ITEMS), {
    reloads: [GALLERY_KEY],
    done: ['Успешно', 'Добавлены образцы изображений для галереи'],
    failed: 'Не удалось добавить образцы изображений',
  })
  // One element for two places, the heading and the empty state, of which only one shows it at a
  // time.
  const add = (
    <Button leftSection={<Plus size={18} />} onClick={() => editor.open()}>
      Добавить
    </Button>
  )
  // Comparing with `!== 0` lets the button stand in the heading while `data` is still undefined,
  // during loading or after a failure. Just a list known to be empty moves it down, next to the
  // samples.
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Управление галереей" caption="Добавление и редактирование изображений">
        {query.data?.length !== 0 && add}
      </SectionHeading>
      <QueryState
        query={query}
        failed="Не удалось загрузить галерею"
        waiting={<WaitingRows count={3} />}
        empty={
          <EmptyState icon={Images} title="Нет изображений" text="Добавьте изображения для галереи сайта">
            <Group justify="center">
              <Button variant="default" loading={isAddingSamples} onClick={addSamples}>
                Образцы
              </Button>
              {add}
            </Group>
          </EmptyState>
        }
      >
        {(items) => (
          <StillCardGrid items={items}>
            {(item) => <PictureCard item={item} onEdit={() => editor.open(item)} />}
          </StillCardGrid>
        )}
      </QueryState>
      <EditorDialog
        opened={editor.isOpen}
        onClose={editor.close}
        title={editor.subject ? 'Редактирование изображения' : 'Новое изображение'}
      >
        <PictureForm item={edited} onClose={editor.close} />
      </EditorDialog>
    </Stack>
  )
}

/**
 * Draws the picture and, if it can't be shown, a box of the same class with a note, so the cover
 * keeps its styling.
 */
function PictureCard({ item, onEdit }: { item: CmsGalleryItem; onEdit: () => void }) {
  // A category missing from `GALLERY_CATEGORIES` yields a badge without text and no error.
  // `alt_text` falls back to the title when it is null and also when it is an empty string.
  const { title, description, category, is_active, is_featured } = item
  // Each card has its own removal, bound to the table and not to a picture; the record is handed
  // over when `remove` is called.
  const [remove] = useRemoval('cms_gallery', {
    reloads: [GALLERY_KEY],
    done: ['Успешно', 'Изображение удалено'],
    failed: 'Не удалось удалить',
  })
  // Nothing is removed until the question is confirmed. The result isn't awaited, as no step here
  // depends on it: the messages and the reload are part of `useRemoval`.
  const askAndRemove = async () => {
    // The title goes into the question so that the editor can tell which of several similar cards
    // is meant.
    const question = { title: 'Удалить изображение?', text: title, action: 'Удалить', danger: true }
    if (await confirm(question)) remove(item)
  }
  return (
    <Card
      title={title}
      cover={
        <StorageImage
          className={classes.picture}
          src={resolveGalleryUrl(item.image_url)}
          alt={item.alt_text || title}
          fallback={
            <div className={classes.picture}>
              <ImageOff size={28} aria-hidden /> Не найдено
            </div>
          }
        />
      }
      actions={
        <RowActions
          of={title}
          actions={[
            { label: 'Изменить', icon: Pencil, run: onEdit },
            { label: 'Удалить', icon: Trash2, run: askAndRemove },
          ]}
        />
      }
    >
      <Group gap="xs">
        <Badge variant={is_active ? 'default' : 'filled'} color="danger">
          {is_active ? 'Активно' : 'Скрыто'}
        </Badge>
        {is_featured && <Badge>Рекомендуемое</Badge>}
        <Badge color="gray">{GALLERY_CATEGORIES.find(({ value }) => value === category)?.label}</Badge>
      </Group>
      {description && <Text lineClamp={2}>{description}</Text>}
    </Card>
  )
}
