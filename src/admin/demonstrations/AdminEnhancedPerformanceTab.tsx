/*
 * Plays through an audit of the site's speed with made-up figures. `drawMetrics` makes one sample,
 * which feeds the cards at the top and the first two panels, so that they agree with each other;
 * the pages and optimisations are fixed lists. The two buttons only start timed runs that end in a
 * message, and the optimisation draws a new sample as well. Scores of any origin become a label
 * and a colour through `rateScore`.
 */
import { Badge, Group, Progress, SimpleGrid, Text } from '@mantine/core'
import { Gauge, Image, LayoutTemplate, MousePointerClick, Search, Zap } from 'lucide-react'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { rateScore } from './bands.ts'
import { between, wholeBetween } from './chance.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { useSample } from './use-sample.ts'
import { useTimedRun } from './use-timed-run.ts'

/**
 * Handed to `useSample` as the pause between samples, in milliseconds.
 */
const REFRESH_MS = 30_000
/** Vital figures are either within their limit or not. */
const WITHIN = 90
const BEYOND = 50

/**
 * Units differ by field: `lcp`, `fid`, `server` and `query` are in seconds, `cls` has no unit, and
 * the scores, resources, uptime, cache hits and error rate are percentages or run to 100. The keys
 * of `scores`, `devices` and `resources` are printed as labels, so renaming one changes the
 * screen.
 */
const drawMetrics = () => ({
  lcp: between(1.8, 2.5),
  fid: between(0.1, 0.15),
  cls: between(0.05, 0.15),
  scores: {
    Performance: between(85, 97),
    SEO: between(85, 95),
    Accessibility: between(90, 98),
    'Best Practices': between(88, 98),
  },
  devices: { Desktop: between(90, 98), Mobile: between(80, 95) },
  server: between(0.15, 0.25),
  query: between(0.05, 0.08),
  uptime: between(99.5, 99.9),
  resources: {
    CPU: between(15, 40),
    Memory: between(45, 65),
    Disk: between(60, 75),
    Network: between(20, 50),
  },
  connections: wholeBetween(50, 149),
  databaseConnections: wholeBetween(5, 19),
  cacheHits: between(85, 95),
  errorRate: between(0, 2),
})

/**
 * Taken from the function, so a field added there reaches the panels without a second declaration.
 */
type Metrics = ReturnType<typeof drawMetrics>

/**
 * `size` is in KB. The address serves as the key of the card, and within a page each issue and
 * each piece of advice is the key of its line, so none may occur twice there.
 */
const PAGES = [
  {
    url: '/homepage',
    score: 85,
    issues: ['Большие изображения', 'Неоптимизированный CSS'],
    advice: ['Сжать изображения', 'Минифицировать CSS'],
    size: 1250,
    requests: 45,
  },
  {
    url: '/tournaments',
    score: 92,
    issues: ['Медленный JavaScript'],
    advice: ['Оптимизировать скрипты'],
    size: 980,
    requests: 38,
  },
]

/**
 * Pairs of a name and whether it is on. `as const` keeps them pairs, so the list can take them
 * apart with the right types.
 */
const OPTIMISATIONS = [
  ['Сжатие изображений', true],
  ['Минификация CSS/JS', true],
  ['Кеширование', true],
  ['CDN', false],
] as const

/**
 * The colour has to work in two ways: as a Mantine colour here and, in the figures at the top, as
 * the name of a CSS variable, `var(--…)`.
 */
const Rating = ({ score }: { score: number }) => {
  const { label, color } = rateScore(score)
  return (
    <Badge color={color} tt="none">
      {label}
    </Badge>
  )
}

/**
 * Takes seconds: 0.12 becomes «120ms».
 */
const ms = (seconds: number) => `${Math.round(seconds * 1000)}ms`

/** How an audit of the site's speed would look: nothing is measured. */
export default function AdminEnhancedPerformanceTab() {
  // `draw` takes a new sample on demand, besides the timed ones.
  const [metrics, draw] = useSample(drawMetrics, REFRESH_MS)
  // Two separate runs, so each button is busy on its own and both can be under way at once.
  const analysis = useTimedRun(0, 3000)
  const optimisation = useTimedRun(0, 5000)
  // The limit itself still counts as within: an `lcp` of 2.5 against 2.5 gives 90, a `fid` of 0.12
  // against 0.1 gives 50.
  const scoreOf = (value: number, limit: number) => (value > limit ? BEYOND : WITHIN)
  const { lcp, fid, cls, scores } = metrics
  // Each entry holds an icon, a name, the text to show and the score that picks colour and badge.
  // Only the last card has a score of its own; the other three get 90 or 50 by their limit. The
  // comparison uses the unrounded value, so an `fid` of 0.1004 reads «100ms» and is still beyond
  // its limit.
  const cards = [
    [Image, 'Largest Contentful Paint', `${lcp.toFixed(1)}s`, scoreOf(lcp, 2.5)],
    [MousePointerClick, 'First Input Delay', ms(fid), scoreOf(fid, 0.1)],
    [LayoutTemplate, 'Cumulative Layout Shift', cls.toFixed(3), scoreOf(cls, 0.1)],
    [Gauge, 'Performance Score', Math.round(scores.Performance), scores.Performance],
  ] as const
  return (
    <Demonstration
      title="Мониторинг производительности"
      caption="Комплексный анализ производительности и оптимизация"
      actions={
        <>
          <BusyButton
            icon={Search}
            label="Анализировать"
            busyLabel="Анализ..."
            isBusy={analysis.isRunning}
            onClick={() =>
              analysis.run(() => showDone('Анализ завершен', 'Найдены возможности для оптимизации'))
            }
          />
          <BusyButton
            isMain
            icon={Zap}
            label="Оптимизировать"
            busyLabel="Оптимизация..."
            isBusy={optimisation.isRunning}
            onClick={() =>
              optimisation.run(() => {
                // Fixed wording, not worked out from the samples.
                showDone('Оптимизация завершена', 'Производительность улучшена на 15%')
                // Makes the figures move once the run is over. They come from the same ranges as
                // before, so a single figure may go down as well as up.
                draw()
              })
            }
          />
        </>
      }
    >
      <Figures
        items={cards.map(([Icon, name, value, score]) => [
          name,
          <Group key={name} gap="sm" c={`var(--${rateScore(score).color})`}>
            <Icon size={20} aria-hidden /> {value}
          </Group>,
          <Rating key={name} score={score} />,
        ])}
      />
      <PanelTabs
        label="Разделы"
        tabs={[
          { id: 'overview', label: 'Обзор', content: <Scores metrics={metrics} /> },
          { id: 'resources', label: 'Ресурсы', content: <Resources metrics={metrics} /> },
          { id: 'pages', label: 'Страницы', content: <Pages /> },
          { id: 'optimisation', label: 'Оптимизация', content: <Optimisations /> },
        ]}
      />
    </Demonstration>
  )
}

/**
 * This panel and those below are constants declared after the component that uses them. That works
 * because they are read only when it renders, by which time the whole module has run; using them
 * at the module's top level above this point would throw.
 */
const Scores = ({ metrics: { scores, devices, server, query, uptime } }: { metrics: Metrics }) => (
  <SimpleGrid cols={{ base: 1, md: 2 }}>
    <Card title="Lighthouse Scores">
      {Object.entries(scores).map(([name, score]) => (
        <div key={name}>
          <Text>
            {name}: {Math.round(score)}
          </Text>
          <Progress value={score} color={rateScore(score).color} aria-label={name} />
        </div>
      ))}
    </Card>
    <Card title="Device Performance">
      <Facts
        items={Object.entries(devices).map(
          ([name, score]) => [name, <Rating key={name} score={score} />] as const,
        )}
      />
      <Text fw={600}>Время отклика</Text>
      <Facts
        items={[
          ['Сервер', ms(server)],
          ['База данных', ms(query)],
          ['Uptime', `${uptime.toFixed(2)}%`],
        ]}
      />
    </Card>
  </SimpleGrid>
)

/**
 * One card for each resource, in the order of the keys in `drawMetrics`, followed by two fixed
 * cards. The bar gets the exact value while the heading shows it rounded.
 */
const Resources = ({ metrics }: { metrics: Metrics }) => (
  <SimpleGrid cols={{ base: 1, md: 2 }}>
    {Object.entries(metrics.resources).map(([name, value]) => (
      <Card key={name} title={name} actions={`${Math.round(value)}%`}>
        <Progress value={value} aria-label={name} />
      </Card>
    ))}
    <Card title="Активные соединения" caption="Текущие подключения" actions={metrics.connections} />
    <Card title="База данных">
      <Facts
        items={[
          ['Соединения', metrics.databaseConnections],
          ['Cache hit ratio', `${Math.round(metrics.cacheHits)}%`],
          ['Error rate', `${metrics.errorRate.toFixed(2)}%`],
        ]}
      />
    </Card>
  </SimpleGrid>
)

/**
 * Takes no metrics: these cards stay the same when a new sample is drawn.
 */
const Pages = () => (
  <SimpleGrid cols={{ base: 1, md: 2 }}>
    {PAGES.map(({ url, score, issues, advice, size, requests }) => (
      <Card
        key={url}
        title={url}
        actions={<Rating score={score} />}
        caption={`Размер: ${size} KB · Запросов: ${requests}`}
      >
        <Text fw={600}>Проблемы</Text>
        {issues.map((issue) => (
          <Text key={issue}>• {issue}</Text>
        ))}
        <Text fw={600}>Рекомендации</Text>
        {advice.map((line) => (
          <Text key={line}>• {line}</Text>
        ))}
      </Card>
    ))}
  </SimpleGrid>
)

/**
 * Only displays the fixed list; the button for optimising changes nothing here.
 */
const Optimisations = () => (
  <SimpleGrid cols={{ base: 1, md: 2 }}>
    <Card title="Автоматическая оптимизация">
      <RowList rows={OPTIMISATIONS}>
        {([name, isOn]) => (
          <Row
            key={name}
            title={name}
            figure={<Badge color={isOn ? 'live' : 'gray'}>{isOn ? 'Включено' : 'Не настроено'}</Badge>}
          />
        )}
      </RowList>
    </Card>
    <Card title="Возможности улучшения">
      <Text>Потенциальная экономия времени загрузки: 1.2s</Text>
      <Text>Настройте CDN и оптимизируйте изображения для лучшей производительности.</Text>
    </Card>
  </SimpleGrid>
)
