import { Badge, Button, FileButton, Select, Text } from '@mantine/core'
import { ImageIcon, Upload } from 'lucide-react'
import { useState } from 'react'
import { CardGrid } from '@/ui/CardGrid.tsx'
import { FieldRow } from '@/ui/FieldRow.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatBytes } from '@/ui/format.ts'
import { SearchField } from '@/ui/SearchField.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { isFound } from '@/ui/search.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { SampleFileCard } from './SampleFileCard.tsx'
import { kindOf, type SampleFile, toSampleFiles } from './sample-files.ts'

const MEDIA_FOLDERS = ['gallery', 'uploads', 'icons', 'backgrounds']

const TYPES = [
  { value: 'all', label: 'Все типы' },
  { value: 'image', label: 'Изображения' },
  { value: 'video', label: 'Видео' },
  { value: 'document', label: 'Документы' },
]

const sampleFiles = (): SampleFile[] =>
  (
    [
      ['hero-image.jpg', 1_024_000, 'image/jpeg', '/demo/hall.jpg', 'gallery'],
      ['logo.png', 52_000, 'image/png', '/demo/chips.jpg', 'icons'],
      ['tournament-video.mp4', 15_600_000, 'video/mp4', '/videos/tournament.mp4', 'gallery'],
    ] as const
  ).map(([name, size, type, url, folder]) => ({ id: name, name, size, type, url, folder, at: Date.now() }))

/** How a library of all pictures, films and papers would look. */
export default function MediaLibrary() {
  const [files, setFiles] = useState(sampleFiles)
  const [sought, setSought] = useState('')
  const [folder, setFolder] = useState('all')
  const [type, setType] = useState('all')
  const shown = files.filter(
    (file) =>
      isFound(sought, file.name) &&
      (folder === 'all' || file.folder === folder) &&
      (type === 'all' || kindOf(file).kind === type),
  )
  const count = (kind: string) => files.filter((file) => kindOf(file).kind === kind).length
  const add = (chosen: File[]) => {
    setFiles([...toSampleFiles(chosen, folder === 'all' ? 'uploads' : folder).reverse(), ...files])
    showDone('Успешно', `Добавлено файлов: ${chosen.length}`)
  }
  const upload = (
    <FileButton multiple accept="image/*,video/*,.pdf,.doc,.docx" onChange={add}>
      {(button) => (
        <Button {...button} leftSection={<Upload size={18} aria-hidden />}>
          Загрузить
        </Button>
      )}
    </FileButton>
  )
  return (
    <Demonstration
      title="Медиабиблиотека"
      caption="Управление изображениями, видео и документами"
      actions={upload}
    >
      <Figures
        items={[
          ['Изображения', count('image')],
          ['Видео', count('video')],
          ['Документы', count('document')],
          ['Папки', MEDIA_FOLDERS.length],
        ]}
      />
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
      {shown.length ? (
        <CardGrid items={shown} minWidth="12rem">
          {(file) => (
            <SampleFileCard
              file={file}
              copied="URL скопирован в буфер обмена"
              onDelete={({ id }) => setFiles(files.filter((one) => one.id !== id))}
            >
              <Text c="dimmed" size="sm">
                {formatBytes(file.size)} <Badge variant="light">{file.folder}</Badge>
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
          {upload}
        </EmptyState>
      )}
    </Demonstration>
  )
}
