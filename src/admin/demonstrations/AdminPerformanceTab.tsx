/*
 * Shows a mock monitor of site and server. One generated sample supplies all the changing figures,
 * so every card belongs to the same moment, `sample.at`. A new sample comes by timer in automatic
 * mode, by the refresh button, or when another period is chosen. Errors and recommendations are
 * fixed lists, with only the errors' times counted back from the sample. Colours follow from
 * limits, each set in the unit of its figure.
 */
import { Button, ColorSwatch, Group, Progress, SimpleGrid } from '@mantine/core'
import { useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { HalfRings } from '@/ui/charts/HalfRings.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDayTime } from '@/ui/text/format.ts'
import { colourByLimits } from './bands.ts'
import { between, wholeBetween } from './chance.ts'
import { Demonstration } from './Demonstration.tsx'
import { useSample } from './use-sample.ts'

/**
 * The values serve only to tell the choices apart: the generator doesn't receive the period.
 */
const PERIODS = [
  { value: '1h', label: '1 час' },
  { value: '6h', label: '6 часов' },
  { value: '24h', label: '24 часа' },
  { value: '7d', label: '7 дней' },
]
const REFRESH_MS = 30_000
/**
 * Twelve points at steps of 5 minutes run from «0m» to «55m». The wave in `responses` divides by 6
 * so that twelve steps make exactly one full turn; another number of points would cut it short or
 * repeat it.
 */
const POINTS = 12

/**
 * Here `load` is in seconds, while `ttfb`, `fcp`, `lcp`, `fid` and `queryTime` are in
 * milliseconds. A response time is a base of 150, a drawn part and a wave of 80 either way: with
 * 100 drawn, index 3 is at the crest and gives 330, index 9 is in the trough and gives 170.
 */
const generatePerformanceSample = () => ({
  at: backendNow(),
  health: { CPU: between(10, 90), RAM: between(15, 85), Disk: between(20, 80) },
  load: between(1, 3),
  ttfb: between(200, 700),
  fcp: between(800, 1800),
  lcp: between(1500, 3500),
  cls: between(0, 0.1),
  fid: between(10, 60),
  connections: wholeBetween(10, 59),
  queryTime: between(20, 120),
  cacheHits: between(80, 100),
  users: wholeBetween(50, 249),
  requests: wholeBetween(500, 1499),
  bandwidth: between(10, 60),
  responses: Array.from({ length: POINTS }, (_, index) => ({
    time: `${index * 5}m`,
    response: Math.floor(150 + between(0, 200) + 80 * Math.sin((index * Math.PI) / 6)),
    errors: wholeBetween(0, 4),
  })),
})

/**
 * `minutes` is the age of the error when the sample was taken, so the times shown move along with
 * each new sample. `as const` keeps `weight` a literal, which `Dot` demands; as a plain string it
 * wouldn't compile.
 */
const ERRORS = [
  { type: '404 Error', message: 'Page not found: /old-page', minutes: 0, weight: 'low' },
  { type: 'Database Warning', message: 'Slow query detected (>500ms)', minutes: 5, weight: 'medium' },
] as const

/**
 * Category, advice and weight, in that order. The category is also the row's key, so each may
 * occur once.
 */
const RECOMMENDATIONS = [
  ['Производительность', 'Оптимизируйте изображения для улучшения скорости загрузки', 'medium'],
  ['База данных', 'Добавьте индексы для часто используемых запросов', 'high'],
  ['Кеширование', 'Настройте кеширование статических ресурсов', 'low'],
] as const

/**
 * The keys are the only weights `Dot` accepts; a new weight in the lists above needs a colour here
 * first.
 */
const WEIGHTS = { low: 'var(--text-quiet)', medium: 'var(--accent)', high: 'var(--danger)' }

const Dot = ({ weight }: { weight: keyof typeof WEIGHTS }) => (
  <ColorSwatch size={10} color={WEIGHTS[weight]} withShadow={false} />
)

/**
 * Green below 50, amber from 50, red from 80. It is given the exact value while the ring shows a
 * rounded one, so 79.6 reads as 80 and is still amber.
 */
const colourOfLoad = (percent: number) =>
  percent < 50 ? 'hsl(142 71% 45%)' : percent < 80 ? 'hsl(45 93% 47%)' : 'hsl(0 84% 60%)'

/** How a monitor of site and server would look: nothing is measured. */
export default function AdminPerformanceTab() {
  // Has to be one of the values in `PERIODS`, or no choice would be marked at the start.
  const [period, setPeriod] = useState('1h')
  const [isAutomatic, setIsAutomatic] = useState(true)
  // Manual mode passes no interval. The effect below both calls `draw` and depends on it, so
  // `draw` must stay the same function from render to render; otherwise each new sample would set
  // off the next. The effect also runs on mount, so the first sample is replaced straight away.
  const [sample, draw] = useSample(generatePerformanceSample, isAutomatic ? REFRESH_MS : undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another period has other figures
  useEffect(draw, [period, draw])
  // Makes one entry for the figures: `text` is what is shown, `value` is what is compared. `good`
  // and `fair` must be in the unit of `value`, such as 2 and 4 for a load in seconds but 600 and
  // 1200 for a TTFB in milliseconds.
  const vital = (name: string, text: string, value: number, good: number, fair: number) =>
    [
      name,
      <span key={name} style={{ color: colourByLimits(value, good, fair) }}>
        {text}
      </span>,
    ] as const
  // Takes milliseconds already: 612.4 becomes «612ms».
  const ms = (value: number) => `${Math.round(value)}ms`
  return (
    <Demonstration
      title="Производительность"
      caption="Мониторинг метрик сайта и сервера в реальном времени"
      actions={
        <>
          <Choices label="Период" options={PERIODS} value={period} onChange={setPeriod} />
          <Group gap="sm" wrap="nowrap">
            <Button variant={isAutomatic ? 'light' : 'default'} onClick={() => setIsAutomatic(!isAutomatic)}>
              {isAutomatic ? 'Авто' : 'Ручное'}
            </Button>
            <RefreshButton onClick={draw} />
          </Group>
        </>
      }
    >
      <Card
        tone="live"
        title="Все системы работают нормально"
        caption={`Обновлено: ${new Date(sample.at).toLocaleTimeString('ru')}`}
      >
        Отличная производительность
      </Card>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Card title="Ресурсы сервера">
          <HalfRings
            parts={Object.entries(sample.health).map(([name, value]) => ({
              name,
              value: Math.round(value),
              color: colourOfLoad(value),
            }))}
          />
        </Card>
        <Card title="Время отклика">
          <DaysChart
            days={sample.responses}
            dayKey="time"
            series={[
              { name: 'response', label: 'Отклик (ms)', color: 'var(--accent)' },
              { name: 'errors', label: 'Ошибки', color: 'var(--danger)' },
            ]}
          />
        </Card>
      </SimpleGrid>
      <Card title="Core Web Vitals">
        <Figures
          items={[
            vital('Load', `${sample.load.toFixed(1)}s`, sample.load, 2, 4),
            vital('TTFB', ms(sample.ttfb), sample.ttfb, 600, 1200),
            vital('FCP', ms(sample.fcp), sample.fcp, 1800, 3000),
            vital('LCP', ms(sample.lcp), sample.lcp, 2500, 4000),
            vital('CLS', sample.cls.toFixed(3), sample.cls, 0.1, 0.25),
            vital('FID', ms(sample.fid), sample.fid, 100, 300),
          ]}
        />
      </Card>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Card title="База данных">
          <Facts
            items={[
              ['Соединения', sample.connections],
              ['Время запросов', `${sample.queryTime.toFixed(1)}ms`],
              ['Кеш', `${sample.cacheHits.toFixed(1)}%`],
            ]}
          />
          <Progress value={sample.cacheHits} color="live" aria-label="Кеш" />
        </Card>
        <Card title="Трафик">
          <Facts
            items={[
              ['Онлайн', sample.users],
              ['Запросов/мин', sample.requests],
              ['Пропускная', `${sample.bandwidth.toFixed(1)} MB/s`],
            ]}
          />
        </Card>
        <Card title="Ошибки">
          <RowList rows={ERRORS}>
            {({ type, message, minutes, weight }) => (
              <Row
                key={type}
                leading={<Dot weight={weight} />}
                title={type}
                caption={message}
                figure={formatDayTime(sample.at - minutes * 60_000)}
              />
            )}
          </RowList>
        </Card>
        <Card title="Рекомендации">
          <RowList rows={RECOMMENDATIONS}>
            {([category, message, weight]) => (
              <Row key={category} leading={<Dot weight={weight} />} title={category} caption={message} />
            )}
          </RowList>
        </Card>
      </SimpleGrid>
    </Demonstration>
  )
}
