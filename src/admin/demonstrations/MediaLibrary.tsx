/*
 * Shows a media collection that can be searched, narrowed by folder and type, and viewed as a grid
 * or a list. All files sit in one state array; the visible ones are derived from it on each
 * render, while the figures count the whole array. Adding files through the dialog puts entries
 * for them at the front, without an upload. Both views take their file actions from one helper, so
 * copying and deleting work alike in either.
 */
import { Badge, Button, FileButton, Select, Stack, Text } from '@mantine/core'
import { ImageIcon, Upload } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { formatBytes } from '@/ui/text/format.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { FileActions, FilePreview, SampleFileCard } from './SampleFileCard.tsx'
import { kindOf, type SampleFile, toSampleFiles } from './sample-files.ts'

/**
 * Each name is both value and label in the folder select, which puts its own 'all' in front. The
 * length feeds the folder figure, so 'all' must stay out of this array.
 */
const MEDIA_FOLDERS = ['gallery', 'uploads', 'icons', 'backgrounds']

/**
 * Apart from 'all', the values have to match what typeOf returns, or choosing one would find
 * nothing.
 */
const TYPES = [
  { value: 'all', label: 'Все типы' },
  { value: 'image', label: 'Изображения' },
  { value: 'video', label: 'Видео' },
  { value: 'document', label: 'Документы' },
]

/**
 * Written as short rows and mapped to full objects. The "as const" keeps each position's own type,
 * so a size stays a number and a name a string after unpacking. The video has no sixth entry; its
 * dimensions are undefined and drop out of the list caption. The name doubles as id, so names here
 * must differ.
 */
const sampleFiles = (): SampleFile[] =>
  (
    [
      ['hero-image.jpg', 1_024_000, 'image/jpeg', '/demo/hall.jpg', 'gallery', '1920 × 1080'],
      ['logo.png', 52_000, 'image/png', '/demo/chips.jpg', 'icons', '256 × 256'],
      ['tournament-video.mp4', 15_600_000, 'video/mp4', '/videos/tournament.mp4', 'gallery'],
    ] as const
  ).map(([name, size, type, url, folder, dimensions]) => ({
    id: name,
    name,
    size,
    type,
    url,
    folder,
    dimensions,
    at: backendNow(),
  }))

/** What is neither a picture nor a film counts as a document. */
const typeOf = (file: SampleFile) => {
  const { kind } = kindOf(file)
  // There is no separate choice or figure for sound, so without this step an audio file would be
  // missing from the counts and turn up under 'all' alone.
  return kind === 'audio' ? 'document' : kind
}

/**
 * The list is drawn for 'list' and the grid for anything else.
 */
const VIEWS = [
  { value: 'grid', label: 'Сетка' },
  { value: 'list', label: 'Список' },
]

/** How a library of all pictures, films and papers would look. */
export default function MediaLibrary() {
  const [files, setFiles] = useState(sampleFiles)
  const [sought, setSought] = useState('')
  // The word 'all' means no filter, here and for the type. It is not a folder a file can lie in.
  const [folder, setFolder] = useState('all')
  const [type, setType] = useState('all')
  const [view, setView] = useState('grid')
  const uploading = useDialog()
  // A file has to pass all three tests. With folder 'gallery' and type 'image', the samples leave
  // hero-image.jpg: the logo lies in 'icons' and the other gallery file is a video.
  const shown = files.filter(
    (file) =>
      isFound(sought, file.name) &&
      (folder === 'all' || file.folder === folder) &&
      (type === 'all' || typeOf(file) === type),
  )
  // Goes through all files and not the visible ones, so the figures stay put while the user
  // searches. The samples give two pictures, one video and no documents.
  const count = (kind: string) => files.filter((file) => typeOf(file) === kind).length
  const add = (chosen: File[]) => {
    // New files go into the folder being viewed, so the folder filter does not hide them; with
    // 'all' selected they go to 'uploads', as a file needs a real folder. The new entries are
    // reversed and placed before the old ones. A search text or type filter still applies and may
    // keep them out of sight.
    setFiles([...toSampleFiles(chosen, folder === 'all' ? 'uploads' : folder).reverse(), ...files])
    showDone('Успешно', `Добавлено файлов: ${chosen.length}`)
    // Closes the dialog as soon as files are picked, since there is no further step to confirm.
    uploading.close()
  }
  // Props for one file, spread into FileActions in the list and SampleFileCard in the grid. A
  // change to the message or to deleting therefore reaches both views.
  const actionsOf = (file: SampleFile) => ({
    file,
    copied: 'URL скопирован в буфер обмена',
    // Removes by id from the current list, so two deletions in a row both hold even if the second
    // handler was made before the first took effect.
    onDelete: ({ id }: SampleFile) => setFiles((before) => before.filter((one) => one.id !== id)),
  })
  return (
    <Demonstration
      title="Медиабиблиотека"
      caption="Управление изображениями, видео и документами"
      actions={
        <Button leftSection={<Upload size={18} aria-hidden />} onClick={() => uploading.open()}>
          Загрузить
        </Button>
      }
    >
      <FieldRow least="12rem">
        <SearchField label="Поиск файлов" placeholder="Поиск файлов..." value={sought} onChange={setSought} />
        <Select
          aria-label="Папка"
          data={[{ value: 'all', label: 'Все папки' }, ...MEDIA_FOLDERS]}
          value={folder}
          allowDeselect={false}
          onChange={(value) => setFolder(value ?? 'all')}
        />
        <Select
          aria-label="Тип"
          data={TYPES}
          value={type}
          allowDeselect={false}
          onChange={(value) => setType(value ?? 'all')}
        />
      </FieldRow>
      <Choices label="Вид" options={VIEWS} value={view} onChange={setView} />
      <Figures
        items={[
          ['Изображения', count('image')],
          ['Видео', count('video')],
          ['Документы', count('document')],
          ['Папки', MEDIA_FOLDERS.length],
        ]}
      />
      {shown.length && view === 'list' ? (
        <RowList rows={shown}>
          {(file) => (
            <Row
              key={file.id}
              leading={<FilePreview file={file} isSmall />}
              title={file.name}
              caption={[formatBytes(file.size), file.folder, file.dimensions].filter(Boolean).join(' · ')}
              actions={<FileActions {...actionsOf(file)} />}
            />
          )}
        </RowList>
      ) : shown.length ? (
        <CardGrid items={shown} minWidth="12rem">
          {(file) => (
            <SampleFileCard {...actionsOf(file)}>
              <Text component="div" c="dimmed" size="sm">
                {formatBytes(file.size)} <Badge>{file.folder}</Badge> {file.dimensions}
              </Text>
            </SampleFileCard>
          )}
        </CardGrid>
      ) : (
        <EmptyState
          icon={ImageIcon}
          title="Файлы не найдены"
          text={sought ? 'Попробуйте изменить критерии поиска' : 'Загрузите первые файлы в медиабиблиотеку'}
        >
          <Button onClick={() => uploading.open()}>Загрузить файлы</Button>
        </EmptyState>
      )}
      <EditorDialog
        opened={uploading.isOpen}
        onClose={uploading.close}
        title="Загрузка файлов"
        text="Выберите файлы для загрузки в медиабиблиотеку"
      >
        <Stack align="start" px="lg" pb="lg">
          <FileButton multiple accept="image/*,video/*,.pdf,.doc,.docx" onChange={add}>
            {(button) => (
              <Button {...button} leftSection={<Upload size={18} aria-hidden />}>
                Выберите файлы
              </Button>
            )}
          </FileButton>
          <Text c="dimmed" size="sm">
            Поддерживаемые форматы: изображения, видео, PDF, документы
          </Text>
        </Stack>
      </EditorDialog>
    </Demonstration>
  )
}
