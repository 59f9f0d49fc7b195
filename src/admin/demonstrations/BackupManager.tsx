/*
 * Lets the user create, restore and delete backup copies that exist just as entries in component
 * state. Creating and restoring are timed runs with a progress value each; a finished creation
 * puts a new entry at the top of the list, while a finished restore shows a message and leaves the
 * list alone. Restoring and deleting first wait for a confirmation. The chosen kind decides the
 * texts in the form and is stored in the copy, where it later picks the row's label and icon.
 */
import { Alert, Badge, Button, Group, Loader, Progress, Select, Stack, Text } from '@mantine/core'
import { Archive, CircleCheck, Database, FolderOpen, type LucideIcon, Settings } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatBytes, formatDate, formatDateTime } from '@/ui/text/format.ts'
import { wholeBetween } from './chance.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { useTimedRun } from './use-timed-run.ts'

/**
 * Serves as the key of KINDS, the value of the type select and a field of each copy.
 */
type Kind = 'full' | 'data' | 'settings' | 'files'

/**
 * The Record type makes the compiler demand an entry for each kind. The select builds its options
 * from these entries in the order written here.
 */
const KINDS: Record<Kind, { label: string; text: string; icon: LucideIcon }> = {
  full: { label: 'Полная копия', text: 'Все данные, настройки и файлы', icon: Archive },
  data: { label: 'Только данные', text: 'База данных без файлов', icon: Database },
  settings: { label: 'Настройки', text: 'Конфигурация и настройки CMS', icon: Settings },
  files: { label: 'Файлы', text: 'Медиа файлы и загрузки', icon: FolderOpen },
}

/**
 * One row of the list. Copies made on the screen and the samples share this shape.
 */
interface SampleBackup {
  id: string
  name: string
  kind: Kind
  /**
   * In bytes. Zero means there is no size to show yet: the row's caption filters it out instead of
   * printing "0 Bytes".
   */
  size: number
  /**
   * While false, the row shows a spinner, offers neither download nor restore, and keeps its
   * delete button disabled.
   */
  isReady: boolean
  /**
   * Milliseconds since the epoch, as backendNow gives them.
   */
  at: number
}

/**
 * 24 × 60 × 60 × 1000 milliseconds.
 */
const DAY_MS = 86_400_000

/**
 * A function rather than a constant, so the ages are counted from the moment the screen opens and
 * not from when the module was loaded. The sizes are 150 and 24 times 1024 × 1024 bytes; the third
 * copy stands for one still in progress, with no size.
 */
const sampleBackups = (): SampleBackup[] => {
  // Read once, so the samples lie exactly one day, seven days and no time at all before the same
  // moment.
  const now = backendNow()
  return [
    {
      id: '1',
      name: 'Автоматическая копия',
      kind: 'full',
      size: 157_286_400,
      isReady: true,
      at: now - DAY_MS,
    },
    {
      id: '2',
      name: 'Копия перед обновлением',
      kind: 'data',
      size: 25_165_824,
      isReady: true,
      at: now - 7 * DAY_MS,
    },
    { id: '3', name: 'Недельная копия', kind: 'full', size: 0, isReady: false, at: now },
  ]
}

/** How copies of the site would be made and put back. */
export default function BackupManager() {
  // Passed uncalled: React runs it for the first render and ignores it afterwards.
  const [backups, setBackups] = useState(sampleBackups)
  const [kind, setKind] = useState<Kind>('full')
  // Affects the button and the sentence about the next copy, and schedules nothing.
  const [isAutomatic, setIsAutomatic] = useState(true)
  // Creation and restoring have separate runs, so each has its own progress and locks its own
  // controls: this one the type select and the create button, the other the restore buttons. A
  // copy can therefore be created while another is being restored.
  const creation = useTimedRun(10, 300)
  const restoring = useTimedRun(8, 400)
  // The entry is built inside the callback handed to the run, not at the press. The type select is
  // disabled while the run lasts, so the kind seen there stays the one that is stored.
  const create = () =>
    creation.run(() => {
      // One reading serves as id, date in the name and time of the copy, so the three agree. As an
      // id it is a long number in text form, far from the '1' to '3' of the samples.
      const at = backendNow()
      // An invented size. Both bounds lie well above zero, because a size of 0 would vanish from
      // the caption.
      const size = wholeBetween(10_000_000, 209_999_999)
      const made = {
        id: String(at),
        name: `Резервная копия ${formatDate(at)}`,
        kind,
        size,
        isReady: true,
        at,
      }
      // Goes in front, so the newest copy heads the list. The updater form keeps deletions made
      // while the creation was running.
      setBackups((before) => [made, ...before])
      showDone('Успешно', 'Резервная копия создана')
    })
  // Needs just the name, for the question. A refusal ends here without a message, and even a
  // confirmed restore leaves the backups as they were.
  const restore = async ({ name }: SampleBackup) => {
    const question = `Восстановить из копии «${name}»? Текущие данные будут перезаписаны.`
    if (await confirm({ title: question, text: 'В примере ничего не изменится.', action: 'Восстановить' }))
      restoring.run(() => showDone('Успешно', 'Данные восстановлены из резервной копии'))
  }
  const remove = async (gone: SampleBackup) => {
    const question = { title: 'Удалить резервную копию?', text: gone.name, action: 'Удалить', danger: true }
    if (!(await confirm(question))) return
    // Works on the list as it is after the answer: a creation may have added a copy while the
    // question was open, and filtering an older list would lose it.
    setBackups((before) => before.filter(({ id }) => id !== gone.id))
    showDone('Успешно', 'Резервная копия удалена')
  }
  return (
    <Demonstration title="Резервное копирование" caption="Создание и восстановление резервных копий данных">
      <Alert color="gray">
        Настоящую копию делает тот, кто запускает сервер: он копирует папку с данными, пока сервер остановлен.
      </Alert>
      <Card title="Создание резервной копии">
        <Select
          label="Тип резервной копии"
          description={KINDS[kind].text}
          data={Object.entries(KINDS).map(([value, { label }]) => ({ value, label }))}
          renderOption={({ option }) => (
            <div>
              {option.label}
              <Text c="dimmed" size="sm">
                {KINDS[option.value as Kind].text}
              </Text>
            </div>
          )}
          value={kind}
          allowDeselect={false}
          disabled={creation.isRunning}
          onChange={(value) => setKind(value as Kind)}
        />
        <Running name="Прогресс создания:" progress={creation.progress} />
        <Text c="dimmed">
          Создание полной резервной копии может занять несколько минут в зависимости от объема данных.
        </Text>
        <BusyButton
          isMain
          icon={Archive}
          label="Создать копию"
          busyLabel="Создание..."
          isBusy={creation.isRunning}
          onClick={create}
        />
      </Card>
      <Card title="Автоматическое копирование">
        <Group justify="space-between">
          <div>
            <Text fw={700}>Включить автоматическое копирование</Text>
            <Text c="dimmed">Автоматическое создание резервных копий каждую неделю</Text>
          </div>
          <Button
            variant={isAutomatic ? 'light' : 'default'}
            aria-pressed={isAutomatic}
            onClick={() => setIsAutomatic(!isAutomatic)}
          >
            {isAutomatic ? 'Включено' : 'Выключено'}
          </Button>
        </Group>
        {isAutomatic && (
          <Text c="dimmed">Следующая автоматическая копия будет создана в воскресенье в 02:00</Text>
        )}
      </Card>
      {restoring.isRunning && (
        <Card title="Восстановление данных" leading={<Loader size={20} />}>
          <Running
            name="Не закрывайте страницу во время восстановления данных."
            progress={restoring.progress}
          />
        </Card>
      )}
      <Card title="Список резервных копий">
        {backups.length ? (
          <RowList rows={backups}>
            {(backup) => {
              // Renamed with a capital because JSX takes a lowercase tag for an HTML element.
              const { label, icon: Icon } = KINDS[backup.kind]
              return (
                <Row
                  key={backup.id}
                  leading={<Icon size={20} aria-hidden />}
                  title={backup.name}
                  caption={[
                    label,
                    backup.size && formatBytes(backup.size, 'Bytes'),
                    formatDateTime(backup.at),
                  ]
                    .filter(Boolean)
                    .join(' • ')}
                  figure={
                    <Badge
                      color={backup.isReady ? 'live' : 'gray'}
                      leftSection={
                        backup.isReady ? (
                          <CircleCheck size={12} aria-hidden />
                        ) : (
                          <Loader size={12} color="blue" />
                        )
                      }
                    >
                      {backup.isReady ? 'Завершено' : 'Выполняется'}
                    </Badge>
                  }
                  hasLongActions
                  actions={
                    <Group gap="xs">
                      {backup.isReady && (
                        <>
                          <Button
                            size="compact-md"
                            variant="default"
                            onClick={() => showDone('Загрузка', `Начата загрузка: ${backup.name}`)}
                          >
                            Скачать
                          </Button>
                          <Button
                            size="compact-md"
                            variant="default"
                            disabled={restoring.isRunning}
                            onClick={() => restore(backup)}
                          >
                            Восстановить
                          </Button>
                        </>
                      )}
                      <Button
                        size="compact-md"
                        variant="subtle"
                        color="danger"
                        disabled={!backup.isReady}
                        onClick={() => remove(backup)}
                      >
                        Удалить
                      </Button>
                    </Group>
                  }
                />
              )
            }}
          </RowList>
        ) : (
          <EmptyState icon={Archive} title="Нет резервных копий" text="Создайте первую резервную копию" />
        )}
      </Card>
    </Demonstration>
  )
}

/**
 * Progress block shared by creating and restoring. It tests for null and not for falsiness, so a
 * run that has just begun at 0 shows an empty bar, while no run shows nothing. The bar gets the
 * exact value and just the text is rounded: 37.5 reads as 38%. The name is both the visible line
 * and the bar's accessible label.
 */
const Running = ({ name, progress }: { name: string; progress: number | null }) =>
  progress !== null && (
    <Stack gap="xs">
      <Text>{name}</Text>
      <Progress value={progress} aria-label={name} />
      <Text c="dimmed">{Math.round(progress)}% завершено</Text>
    </Stack>
  )
