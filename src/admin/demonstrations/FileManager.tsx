/*
 * Shows a file manager in which one folder is open at a time and its files are made up on the
 * spot. Opening a folder or finishing an upload builds the sample list afresh, so deletions last
 * until the next of these. An upload is a timed run over the chosen files: they are listed by name
 * and size, counted in the message and then dropped, without being sent or added to the folder.
 */
import { FileInput, Progress, Select, Text } from '@mantine/core'
import { File as FileIcon, Upload } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatBytes, formatDayOfYear } from '@/ui/text/format.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { SampleFileCard } from './SampleFileCard.tsx'
import type { SampleFile } from './sample-files.ts'
import { useTimedRun } from './use-timed-run.ts'

/**
 * The value is what the folder state holds; the label appears in the select and in the heading
 * above the files.
 */
const FILE_MANAGER_FOLDERS = [
  { value: 'uploads', label: 'Загрузки' },
  { value: 'images', label: 'Изображения' },
  { value: 'documents', label: 'Документы' },
  { value: 'media', label: 'Медиа' },
  { value: 'gallery', label: 'Галерея' },
]

/**
 * Builds new objects on each call, stamped with the folder and the current time. The ids '1' and
 * '2' repeat from folder to folder, which works because the list holds a single folder's files.
 */
const filesOf = (folder: string): SampleFile[] => [
  {
    id: '1',
    name: 'hero-image.jpg',
    size: 245_760,
    type: 'image/jpeg',
    url: '/demo/final-table.jpg',
    folder,
    at: backendNow(),
  },
  {
    id: '2',
    name: 'tournament-rules.pdf',
    size: 1_024_000,
    type: 'application/pdf',
    url: '#',
    folder,
    at: backendNow(),
  },
]

/** How the site's files would be kept in order: each folder shows the same two. */
export default function FileManager() {
  const [folder, setFolder] = useState('uploads')
  // Wrapped in an arrow since filesOf needs an argument; calling it directly would rebuild the
  // samples on each render just to throw them away.
  const [files, setFiles] = useState(() => filesOf(folder))
  // File is the browser's own type here; the icon of that name is imported as FileIcon, so it does
  // not hide it.
  const [chosen, setChosen] = useState<File[]>([])
  // The first argument grows with the choice: one file gives 10, three give 30. The Math.max keeps
  // it at 10 when nothing is chosen, where a plain product would be 0.
  const { progress, isRunning, run } = useTimedRun(10 * Math.max(1, chosen.length), 100)
  // Passes the new folder on directly, because the folder variable keeps its old value until the
  // next render.
  const open = (next: string) => {
    setFolder(next)
    setFiles(filesOf(next))
  }
  // The file field is disabled during the run and the button is blocked without files, so the
  // number reported is that of the files picked before the press. Clearing the choice then blocks
  // the button again.
  const upload = () =>
    run(() => {
      showDone('Успешно', `Выбрано файлов: ${chosen.length}`)
      setChosen([])
      setFiles(filesOf(folder))
    })
  // The folder changes just through the select, whose options are this same array, so a match is
  // found; the ?. is there for the type of find.
  const label = FILE_MANAGER_FOLDERS.find(({ value }) => value === folder)?.label
  return (
    <Demonstration
      title="Файловый менеджер"
      caption="Управление файлами и медиа контентом"
      actions={
        <Select
          aria-label="Папка"
          data={FILE_MANAGER_FOLDERS}
          value={folder}
          allowDeselect={false}
          onChange={(next) => open(next ?? folder)}
        />
      }
    >
      <Card title="Загрузка файлов">
        <FileInput
          label="Выберите файлы"
          placeholder="Изображения, видео, аудио, документы"
          multiple
          accept="image/*,video/*,audio/*,.pdf,.doc,.docx"
          disabled={isRunning}
          value={chosen}
          onChange={setChosen}
        />
        {chosen.length > 0 && (
          <div>
            <Text>Выбранные файлы:</Text>
            {chosen.map((file) => (
              <Text key={file.name} c="dimmed">
                {file.name} · {formatBytes(file.size)}
              </Text>
            ))}
          </div>
        )}
        {progress !== null && (
          <div>
            <Text>Прогресс загрузки:</Text>
            <Progress value={progress} aria-label="Прогресс загрузки" />
            <Text c="dimmed">{Math.round(progress)}% завершено</Text>
          </div>
        )}
        <BusyButton
          isMain
          icon={Upload}
          label="Загрузить файлы"
          busyLabel="Загрузка..."
          isBusy={isRunning}
          isBlocked={!chosen.length}
          onClick={upload}
        />
      </Card>
      <SectionHeading title={`Файлы в папке «${label}»`} />
      {files.length ? (
        <CardGrid items={files} minWidth="12rem">
          {(file) => (
            <SampleFileCard
              file={file}
              copied="URL файла скопирован в буфер обмена"
              onDelete={({ id }) => setFiles((before) => before.filter((one) => one.id !== id))}
            >
              <Text c="dimmed" size="sm">
                {formatBytes(file.size)} · {formatDayOfYear(file.at)}
              </Text>
            </SampleFileCard>
          )}
        </CardGrid>
      ) : (
        <EmptyState icon={FileIcon} title="Папка пуста" text="Загрузите первые файлы" />
      )}
    </Demonstration>
  )
}
