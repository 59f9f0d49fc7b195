/*
 * Shows the state of the backend's protection and lets an administrator run a scan by hand. Two
 * flows meet here: a query that reloads the figures at an interval, and a scan whose progress and
 * results live in component state. `Overview` draws both, taking the progress card as its children
 * so that it appears between the figures and the charts. The rules for risk, access and protection
 * come from `security.ts`; here they only get their colours, icons and words.
 */
import { Badge, Progress, SimpleGrid, Stack, Text } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { CircleCheck, ScanSearch, TriangleAlert } from 'lucide-react'
import { type ReactNode, Suspense, useState } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatDayTime } from '@/ui/text/format.ts'
import {
  loadSecurityData,
  protectionsOf,
  RECORDS,
  riskLevel,
  runSecurityScan,
  type ScanResult,
  type SecurityData,
} from './security.ts'

/**
 * Loaded when first drawn; the `Suspense` in `Overview` shows waiting charts in the meantime, so
 * the figures appear without them.
 */
const SecurityCharts = lazyPart(() => import('./SecurityCharts.tsx'))

/**
 * Half a minute, in milliseconds. Each round repeats all the requests of `loadSecurityData`.
 */
const REFRESH_MS = 30_000

/** Whether the backend guards the data as it should, as far as a browser can tell. */
export default function AdminSecurityTab() {
  const query = useQuery({
    queryKey: ['security'],
    queryFn: loadSecurityData,
    refetchInterval: REFRESH_MS,
  })
  // Kept apart from the query, so the regular reload doesn't wipe the last scan. Leaving the tab
  // unmounts the component and forgets it.
  const [results, setResults] = useState<ScanResult[]>([])
  const [progress, setProgress] = useState(0)
  // The function's result is handed to `done`, which is why it returns the findings as well as
  // storing them.
  const [scan, isScanning] = useWrite(
    async () => {
      // Without this a second scan would open with the bar still at the 100 per cent of the first.
      setProgress(0)
      // `setProgress` is passed as the listener itself, so each step of the scan redraws the bar.
      const found = await runSecurityScan(setProgress)
      // Set once the whole scan is through: until then, and also if it fails, the earlier results
      // stay in the list.
      setResults(found)
      return found
    },
    {
      done: (found) => {
        // The three words are the Russian forms for counts such as 1, 2 and 5. With nine findings,
        // one of them an error and two of them warnings, the message counts 9 checks, 1 error and
        // 2 warnings.
        const count = (status: ScanResult['status'], words: Parameters<typeof counted>[1]) =>
          counted(found.filter((one) => one.status === status).length, words)
        const errors = count('error', ['ошибка', 'ошибки', 'ошибок'])
        const warnings = count('warn', ['предупреждение', 'предупреждения', 'предупреждений'])
        return [
          'Сканирование завершено',
          `${counted(found.length, ['проверка', 'проверки', 'проверок'])}: ${errors}, ${warnings}`,
        ]
      },
    },
  )
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Безопасность" caption="Мониторинг безопасности и защита от угроз">
        <BusyButton
          isMain
          icon={ScanSearch}
          label="Сканировать"
          busyLabel="Скан..."
          isBusy={isScanning}
          onClick={scan}
        />
        <RefreshButton isBusy={query.isRefetching} onClick={() => query.refetch()} />
      </SectionHeading>
      <QueryState query={query}>
        {(data) => (
          <Overview data={data} results={results}>
            {isScanning && (
              <Card title="Сканирование" actions={`${Math.round(progress)}%`}>
                <Progress value={progress} aria-label="Сканирование" />
              </Card>
            )}
          </Overview>
        )}
      </QueryState>
    </Stack>
  )
}

/**
 * Keyed by the status of a scan result, so a new status needs a mark here too. The labels end in a
 * colon because a screen reader goes on from the icon to the row's title.
 */
const MARKS = {
  ok: <CircleCheck size={20} color="var(--live)" aria-label="В порядке:" />,
  warn: <TriangleAlert size={20} color="var(--warning)" aria-label="Внимание:" />,
  error: <TriangleAlert size={20} color="var(--danger)" aria-label="Ошибка:" />,
}

interface OverviewProps {
  data: SecurityData
  /**
   * Empty until the first scan has finished; a hint to press the button stands in its place.
   */
  results: readonly ScanResult[]
  /** Below the figures. */
  children: ReactNode
}

/**
 * The table cards use the table's name as their id, so names must stay unique. An open table shows
 * its number of rows; a refused and an unreachable one share the danger tone and differ in their
 * caption. The journal has at most one row, the current sign-in, and is left out without a
 * session.
 */
function Overview({ data, results, children }: OverviewProps) {
  const { session, tables, riskScore } = data
  // `color` is the name of a CSS variable without its dashes: a score of 20 gives `warning`, which
  // becomes `var(--warning)`.
  const { label, color } = riskLevel(riskScore)
  // The browser knows of no session but its own, so the figures for sessions and events are both 1
  // or 0.
  const sessions = session ? 1 : 0
  return (
    <>
      <Figures
        items={[
          [
            'Уровень риска',
            <span key="risk" style={{ color: `var(--${color})` }}>
              {label}
            </span>,
            `${riskScore}/100`,
          ],
          ['Активные сессии', sessions, 'Онлайн'],
          ['События 24ч', sessions, '0 неудачных'],
          ['Уникальные IP', 1, 'За час'],
        ]}
      />
      <Text c="dimmed" size="sm">
        Сессии, события и адреса — только ваши: входы других людей здесь не видны.
      </Text>
      {children}
      <Suspense fallback={<WaitingCharts />}>
        <SecurityCharts data={data} />
      </Suspense>
      <SectionHeading title="Доступ к таблицам БД" />
      <CardGrid items={tables.map((table) => ({ id: table.name, ...table }))} minWidth="10rem">
        {({ name, access, rows }) => (
          <Card
            title={name}
            tone={access === 'open' ? undefined : 'danger'}
            caption={
              access === 'open'
                ? counted(rows, RECORDS)
                : access === 'refused'
                  ? 'Заблокировано'
                  : 'Не удалось подключиться'
            }
          />
        )}
      </CardGrid>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Card title="Результаты скана">
          {results.length ? (
            <RowList rows={results}>
              {({ check, status, detail }) => (
                <Row key={check} leading={MARKS[status]} title={check} caption={detail} />
              )}
            </RowList>
          ) : (
            <Text c="dimmed">Нажмите «Сканировать» для проверки безопасности</Text>
          )}
        </Card>
        <Card title="Статус защиты">
          <RowList rows={protectionsOf(data)}>
            {({ name, isGood, text }) => (
              <Row
                key={name}
                title={name}
                figure={
                  isGood ? (
                    <>
                      <LiveDot /> {text}
                    </>
                  ) : (
                    <Badge color="warning">{text}</Badge>
                  )
                }
              />
            )}
          </RowList>
        </Card>
      </SimpleGrid>
      {session && (
        <Card title="Журнал событий">
          <RowList rows={[session.user]}>
            {({ id, email, last_sign_in_at }) => (
              <Row
                key={id}
                leading={MARKS.ok}
                title="Успешный вход"
                caption={`${email ?? 'Неизвестный'} · Текущая сессия · ${formatDayTime(last_sign_in_at ?? null)}`}
                figure={<Badge color="gray">LOW</Badge>}
              />
            )}
          </RowList>
        </Card>
      )}
    </>
  )
}
