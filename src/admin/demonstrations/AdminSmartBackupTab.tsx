/*
 * Acts out a backup system on sample data; no backup is made, restored or downloaded. Creating one
 * waits for a timed run and then puts an invented entry at the head of the list, which also moves
 * the average health. An analysis starts by itself when the tab opens, and its end reveals the
 * fixed recommendations. The switches of the configurations change a set of ids, whose size is the
 * number of active ones. The buttons on the rows only show a message.
 */
import { Badge, Button, Group, Loader, Progress, SimpleGrid, Switch, Text } from '@mantine/core'
import { Archive, CircleCheck, Sparkles } from 'lucide-react'
import { useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatBytes, formatDate, formatDayOfYear } from '@/ui/text/format.ts'
import { wholeBetween } from './chance.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { useTimedRun } from './use-timed-run.ts'

/**
 * Turns the hours of the samples and configurations into the milliseconds that the clock counts
 * in.
 */
const HOUR_MS = 3_600_000

/**
 * `hours` is the time left until the next run. It is added to the current time at each render, so
 * the day shown is always that far ahead and never comes due. All ids start in the set of enabled
 * ones.
 */
const CONFIGURATIONS = [
  {
    id: '1',
    name: 'Автоматический полный бэкап',
    kind: 'full',
    frequency: 'weekly',
    marks: 'БД · Шифрование · Облако',
    hours: 72,
  },
  {
    id: '2',
    name: 'Инкрементальный бэкап данных',
    kind: 'incremental',
    frequency: 'daily',
    marks: 'БД · Шифрование',
    hours: 6,
  },
]

/**
 * Both sizes are in bytes, and `total` must not be 0, as the bar divides by it: 2,147,483,648 of
 * 10,737,418,240 fills 20%.
 */
const STORES = [
  { name: 'Локальное хранилище', used: 2_200_000_000, total: 5_368_709_120 },
  { name: 'Облачное хранилище', used: 2_147_483_648, total: 10_737_418_240 },
]

/**
 * `as const` keeps `priority` a literal, so that it can look up its badge in `PRIORITIES`. The
 * title is the key of the row and the text of the message when the advice is applied.
 */
const RECOMMENDATIONS = [
  {
    title: 'Увеличить частоту бэкапов',
    priority: 'medium',
    text: 'На основе анализа активности, рекомендуется увеличить частоту инкрементальных бэкапов до каждых 6 часов',
    effect: 'Снижение потери данных при сбоях',
  },
  {
    title: 'Оптимизация сжатия',
    priority: 'low',
    text: 'Можно улучшить сжатие на 15% используя алгоритм zstd вместо gzip',
    effect: 'Экономия 300MB места',
  },
  {
    title: 'Тестирование восстановления',
    priority: 'high',
    text: 'Последняя проверка восстановления была 30 дней назад. Рекомендуется регулярное тестирование',
    effect: 'Уверенность в возможности восстановления',
  },
] as const

/**
 * Ready-made elements, looked up by priority. A new priority among the recommendations needs an
 * entry here.
 */
const PRIORITIES = {
  high: <Badge color="danger">Высокий</Badge>,
  medium: <Badge color="gray">Средний</Badge>,
  low: <Badge variant="outline">Низкий</Badge>,
}

/**
 * One row of the list. An entry without `minutes` counts as still running, and the optional fields
 * are left out of its caption rather than shown as blanks.
 */
interface SmartBackup {
  id: string
  name: string
  /**
   * In bytes. A size of 0 is written out as «0 Bytes», since the caption drops empty parts.
   */
  size: number
  /**
   * How long the backup took. Its presence decides the state of the row: with it come the tick and
   * the buttons, without it the loader and «Выполняется». A 0 would count as running, too.
   */
  minutes?: number
  /** From 0 to 100. */
  health?: number
  place: 'Облако' | 'Локально'
  /**
   * A moment in milliseconds.
   */
  at: number
}

/**
 * Dated back from the backend's clock, so the samples look recent whenever the tab is opened. The
 * third has neither `minutes` nor `health`, to show a backup under way; no code here ever
 * completes it.
 */
const sampleBackups = (): SmartBackup[] => {
  const now = backendNow()
  return [
    {
      id: '1',
      name: 'Полный бэкап - 2024-08-01',
      size: 2_147_483_648,
      minutes: 30,
      health: 98,
      place: 'Облако',
      at: now - 24 * HOUR_MS,
    },
    {
      id: '2',
      name: 'Инкрементальный - 2024-08-01',
      size: 52_428_800,
      minutes: 5,
      health: 95,
      place: 'Локально',
      at: now - HOUR_MS,
    },
    { id: '3', name: 'Инкрементальный - сейчас', size: 0, place: 'Локально', at: now },
  ]
}

function averageHealth(backups: readonly SmartBackup[]) {
  // An unknown health becomes an empty list, which `flatMap` drops, while a health of 0 would
  // still count.
  const known = backups.flatMap(({ health }) => health ?? [])
  // The samples give 98 and 95, so 193 / 2 = 96.5, rounded to 97. With no known health a dash is
  // returned instead of dividing by 0.
  return known.length ? Math.round(known.reduce((sum, health) => sum + health, 0) / known.length) : '—'
}

/** How backups that look after themselves would work. */
export default function AdminSmartBackupTab() {
  // The function itself is passed, not its result, so the samples are made only on the first
  // render.
  const [backups, setBackups] = useState(sampleBackups)
  const [enabled, setEnabled] = useState(() => new Set(CONFIGURATIONS.map(({ id }) => id)))
  // Only ever set to true: the recommendations stay in view while a later analysis runs.
  const [isAnalysed, setIsAnalysed] = useState(false)
  const creation = useTimedRun(0, 3000)
  // Taken apart so that the effect can depend on `run` alone. It has to stay the same function
  // between renders, or the analysis would start over after each one.
  const { isRunning: isAnalysing, run: analyse } = useTimedRun(0, 2000)
  // Whatever `analyse` returns goes to React as the effect's cleanup, so it may only be a function
  // or nothing.
  useEffect(() => analyse(() => setIsAnalysed(true)), [analyse])
  const create = () =>
    creation.run(() => {
      // Read when the run ends, not at the click. The same moment serves as id, as the date in the
      // name and as the time of the entry.
      const at = backendNow()
      const name = `Ручной бэкап - ${formatDate(at)}`
      // Somewhere from about 0.5 to 1.5 billion bytes.
      const size = wholeBetween(500_000_000, 1_499_999_999)
      // `minutes` must be set, or the row would show a loader although the run is over.
      const made: SmartBackup = { id: String(at), name, size, minutes: 3, health: 97, place: 'Локально', at }
      // Built on the latest list rather than the one from the render in which the button was
      // clicked, which is seconds old by now. The newest comes first.
      setBackups((before) => [made, ...before])
      showDone('Бэкап создан', 'Ручной бэкап успешно завершен')
    })
  const toggle = (id: string) => {
    // A copy, as changing the set in state would go unnoticed by React.
    const next = new Set(enabled)
    // `delete` returns true if the id was in the set. For an enabled «1» it removes the id and
    // `isOn` is false; for a disabled one it removes nothing, `isOn` is true and the next line
    // adds it.
    const isOn = !next.delete(id)
    if (isOn) next.add(id)
    setEnabled(next)
    showDone(
      isOn ? 'Конфигурация включена' : 'Конфигурация отключена',
      `Автоматические бэкапы ${isOn ? 'возобновлены' : 'приостановлены'}`,
    )
  }
  return (
    <Demonstration
      title="Умная система бэкапов"
      caption="AI-управляемые бэкапы с автоматической оптимизацией"
      actions={
        <>
          <BusyButton
            isMain
            icon={Archive}
            label="Создать бэкап"
            busyLabel="Создание..."
            isBusy={creation.isRunning}
            onClick={create}
          />
          <BusyButton
            icon={Sparkles}
            label="AI Анализ"
            busyLabel="Анализ..."
            isBusy={isAnalysing}
            onClick={() => analyse(() => setIsAnalysed(true))}
          />
        </>
      }
    >
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        {STORES.map(({ name, used, total }) => (
          <Card key={name} title={name} caption={`${formatBytes(used)} из ${formatBytes(total)}`}>
            <Progress value={(used / total) * 100} aria-label={name} />
          </Card>
        ))}
      </SimpleGrid>
      <Figures
        items={[
          ['Активные конфигурации', enabled.size, `из ${CONFIGURATIONS.length} настроенных`],
          ['Средний health score', averageHealth(backups), 'AI оценка качества'],
        ]}
      />
      {isAnalysed && (
        <Card title="AI рекомендации">
          <RowList rows={RECOMMENDATIONS}>
            {({ title, priority, text, effect }) => (
              <Row
                key={title}
                title={
                  <>
                    {title} {PRIORITIES[priority]}
                  </>
                }
                caption={`${text}. Эффект: ${effect}`}
                hasLongActions
                actions={
                  <Button variant="default" size="compact-md" onClick={() => showDone('Применено', title)}>
                    Применить
                  </Button>
                }
              />
            )}
          </RowList>
        </Card>
      )}
      <Card title="Конфигурации бэкапов">
        <RowList rows={CONFIGURATIONS}>
          {({ id, name, kind, frequency, marks, hours }) => (
            <Row
              key={id}
              title={
                <>
                  {name} <Badge tt="none">{kind}</Badge>{' '}
                  <Badge variant="default" tt="none">
                    {frequency}
                  </Badge>
                </>
              }
              caption={`${marks} · Следующий: ${formatDayOfYear(backendNow() + hours * HOUR_MS)}`}
              actions={<Switch aria-label={name} checked={enabled.has(id)} onChange={() => toggle(id)} />}
            />
          )}
        </RowList>
      </Card>
      <Card title="Последние бэкапы">
        <RowList rows={backups}>
          {({ id, name, size, minutes, health, place, at }) => (
            <Row
              key={id}
              leading={
                minutes ? (
                  <CircleCheck size={20} color="var(--live)" aria-label="Завершено" />
                ) : (
                  <Loader size={20} color="blue" />
                )
              }
              title={name}
              caption={[
                size ? formatBytes(size, 'Bytes') : '0 Bytes',
                minutes && `${minutes}мин`,
                health && `${health}%`,
                place,
                formatDayOfYear(at),
              ]
                .filter(Boolean)
                .join(' • ')}
              hasLongActions
              actions={
                minutes ? (
                  <Group gap="xs">
                    <Button
                      variant="default"
                      size="compact-md"
                      onClick={() => showDone('Восстановлено', name)}
                    >
                      Восстановить
                    </Button>
                    <Button variant="default" size="compact-md" onClick={() => showDone('Загрузка', name)}>
                      Скачать
                    </Button>
                  </Group>
                ) : (
                  <Text c="dimmed">Выполняется</Text>
                )
              }
            />
          )}
        </RowList>
      </Card>
    </Demonstration>
  )
}
