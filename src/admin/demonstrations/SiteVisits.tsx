/*
 * Draws a statistics screen out of fixed figures and random series; nothing is fetched. The
 * headline figures, sources, devices and pages are constants and stay the same whatever period is
 * chosen. The daily and hourly charts and the times of recent events come from one sample held in
 * state. Choosing a period or refreshing replaces that sample as a whole, and the selector reads
 * its value from the sample too, so the charts and the chosen period change together.
 */
import { Badge, Button, Group, SimpleGrid } from '@mantine/core'
import dayjs from 'dayjs'
import {
  Clock,
  Eye,
  LogOut,
  Monitor,
  Smartphone,
  Tablet,
  TrendingDown,
  TrendingUp,
  Users,
} from 'lucide-react'
import { useState } from 'react'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { HoursChart } from '@/ui/charts/HoursChart.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, formatTime } from '@/ui/text/format.ts'
import { between } from './chance.ts'
import { Demonstration } from './Demonstration.tsx'

/**
 * Values are days. The screen starts with 7, which has to stay among them for the selector to show
 * a choice.
 */
const PERIODS = [
  { value: 1, label: 'Сегодня' },
  { value: 7, label: '7 дней' },
  { value: 30, label: '30 дней' },
  { value: 90, label: '90 дней' },
]
/**
 * Caps the points of the daily chart: 1 and 7 days are drawn in full, while 30 and 90 both come
 * down to the last 14.
 */
const LONGEST_SERIES = 14

/**
 * Place, page, views and change in per cent. The page is also the key of its row, so it must not
 * repeat. `as const` keeps each row a tuple, which gives every position its own type when the row
 * is taken apart.
 */
const TOP_PAGES = [
  [1, 'Главная', 5420, 12.5],
  [2, '/tournaments', 3210, -2.3],
  [3, '/rating', 2140, 8.7],
  [4, '/gallery', 1890, 15.2],
  [5, '/about', 1260, -5.1],
] as const

/**
 * The values are printed as per cent just as they stand, and add up to 100 (50 + 30 + 15 + 5);
 * raising one means lowering another.
 */
const SOURCES = [
  { name: 'Прямые', value: 50, color: 'hsl(142 71% 45%)' },
  { name: 'Поиск', value: 30, color: 'hsl(199 89% 48%)' },
  { name: 'Соцсети', value: 15, color: 'hsl(45 93% 47%)' },
  { name: 'Рефералы', value: 5, color: 'var(--text-quiet)' },
]

const DEVICES = [
  { name: 'Desktop', value: 65, color: 'hsl(199 89% 48%)', icon: Monitor },
  { name: 'Mobile', value: 30, color: 'hsl(142 71% 45%)', icon: Smartphone },
  { name: 'Tablet', value: 5, color: 'hsl(45 93% 47%)', icon: Tablet },
]

/**
 * The number is minutes before the sample was drawn: with a sample of 14:00, the row with 120
 * shows 12:00.
 */
const EVENTS = [
  ['Новый пользователь зарегистрирован', 0],
  ['Создан новый турнир', 30],
  ['Обновлен контент главной', 60],
  ['Загружено изображение', 120],
] as const

/** Visits rise a little from day to day, and evenings are busier than nights. */
function generateAnalyticsSample(period: number) {
  const days = Math.min(period, LONGEST_SERIES)
  // Days run from the oldest to today: of seven, index 0 lies 6 days back and index 6 none. The
  // rise adds 80 views a day, so the seventh day stands 480 above its random base. That base spans
  // 1800, so a single day can still fall below the one before.
  return {
    period,
    at: dayjs(),
    daily: Array.from({ length: days }, (_, index) => ({
      day: dayjs()
        .subtract(days - 1 - index, 'day')
        .format('D MMM'),
      views: Math.floor(between(1200, 3000) + 80 * index),
      users: Math.floor(between(300, 800) + 20 * index),
    })),
    hourly: Array.from({ length: 24 }, (_, hour) => {
      // One full sine over the day. The shift of 1.5 puts its lowest point near midnight and its
      // highest near noon: at hour 0 it gives about -40 before chance adds up to 30, at hour 12
      // about 80.
      const wave = 20 + 60 * Math.sin((2 * Math.PI * hour) / 24 - 1.5) + between(0, 30)
      // Hours 10 to 22, both included, get 40 more, so noon lands between about 120 and 150.
      // Midnight stays below zero even with the most luck, and the lower bound turns it into 0
      // visits.
      return Math.max(0, Math.floor(wave + (hour >= 10 && hour <= 22 ? 40 : 0)))
    }),
  }
}

const FIGURES = [
  { icon: Eye, label: 'Просмотры', value: formatNumber(15_420), change: 12.5 },
  { icon: Users, label: 'Посетители', value: formatNumber(3240), change: 8.2 },
  { icon: Clock, label: 'Время на сайте', value: '3:42', change: 5.4 },
  { icon: LogOut, label: 'Показатель отказов', value: '42.5%', change: -2.1 },
]

const percent = (value: number) => `${value}%`

/** How much more or less than before; the arrow says which where there is no sign. */
const Change = ({ value, isSigned }: { value: number; isSigned?: boolean }) => (
  <Badge
    color={value > 0 ? 'live' : 'danger'}
    leftSection={value > 0 ? <TrendingUp size={12} /> : <TrendingDown size={12} />}
  >
    {isSigned && value > 0 && '+'}
    {isSigned ? value : Math.abs(value)}%
  </Badge>
)

/** How statistics of the site's visitors would look: nobody counts them. Blockers refuse a file with «analytics» in its name. */
export default function SiteVisits() {
  // Passed as a function, so the sample is drawn for the first render only; a direct call would
  // build random series at each render and throw them away.
  const [sample, setSample] = useState(() => generateAnalyticsSample(7))
  // Refreshing comes through here as well, with the period already shown: the numbers change and
  // the length of the series stays.
  const show = (period: number) => setSample(generateAnalyticsSample(period))
  return (
    <Demonstration
      title="Аналитика"
      caption="Статистика посещений и активности сайта"
      actions={
        <>
          <Choices label="Период" options={PERIODS} value={sample.period} onChange={show} />
          <RefreshButton onClick={() => show(sample.period)} />
        </>
      }
    >
      <Figures
        items={FIGURES.map(({ icon: Icon, label, value, change }) => [
          label,
          <Group key={label} gap="sm">
            <Icon size={20} aria-hidden /> {value}
          </Group>,
          <Change key={label} isSigned value={change} />,
        ])}
      />
      <Card title="Динамика посещений">
        <DaysChart
          days={sample.daily}
          dayKey="day"
          series={[
            { name: 'views', label: 'Просмотры', color: 'var(--accent)' },
            { name: 'users', label: 'Посетители', color: 'var(--text-quiet)' },
          ]}
        />
      </Card>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Card title="Источники трафика">
          <ShareRing parts={SOURCES} hasBars format={percent} />
        </Card>
        <Card title="Устройства">
          <ShareRing parts={DEVICES} format={percent} />
        </Card>
        <Card title="Активность по часам">
          <HoursChart counts={sample.hourly} label="Визиты" />
        </Card>
        <Card title="Популярные страницы">
          <RowList rows={TOP_PAGES}>
            {([place, page, views, change]) => (
              <Row
                key={page}
                leading={place}
                title={page}
                caption={counted(views, ['просмотр', 'просмотра', 'просмотров'])}
                figure={<Change value={change} />}
              />
            )}
          </RowList>
        </Card>
        <Card title="Недавняя активность">
          <RowList rows={EVENTS}>
            {([text, minutes]) => (
              <Row
                key={text}
                title={text}
                figure={formatTime(sample.at.subtract(minutes, 'minute').valueOf())}
              />
            )}
          </RowList>
        </Card>
        <Card title="Экспорт данных" caption="Выгружать нечего: посещения не считаются">
          <Group gap="sm">
            {['Экспорт CSV', 'Отчет за период', 'Геоданные'].map((action) => (
              <Button key={action} variant="default" disabled>
                {action}
              </Button>
            ))}
          </Group>
        </Card>
      </SimpleGrid>
    </Demonstration>
  )
}
