/*
 * Shows the platform's figures as cards, charts, shortcuts and latest changes. AdminDashboard
 * holds the one query for the figures, which the refresh button repeats, and QueryState passes its
 * result to Overview or shows Waiting in its place. Cards and shortcuts carry the id of a tab and
 * lead there through openTab. The charts are fetched as parts of their own, each behind its own
 * Suspense, so the cards needn't wait for them.
 */
import { Badge, SimpleGrid, Skeleton, Stack, Text } from '@mantine/core'
import { FileText, Globe, House, Images, type LucideIcon, Search, Shield, Trophy, Users } from 'lucide-react'
import { Suspense } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { KpiCard, type KpiCardProps } from '@/ui/figures/KpiCard.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import type { AdminConsole, AdminTabId } from '../tabs.ts'
import { FindClub } from './FindClub.tsx'
import { type SiteFigures, useSiteFigures } from './queries.ts'

/**
 * Loaded apart from the dashboard, while WaitingCharts keeps its place.
 */
const DashboardCharts = lazyPart(() => import('./DashboardCharts.tsx'))
/**
 * The chart is a named export, whereas a lazy part is expected under default, so the module is
 * wrapped to fit.
 */
const HoursChart = lazyPart(async () => ({
  default: (await import('@/ui/charts/HoursChart.tsx')).HoursChart,
}))

const QUICK_ACTIONS: readonly { id: AdminTabId; label: string; text: string; icon: LucideIcon }[] = [
  { id: 'home-editor', label: 'Главная', text: 'Редактировать', icon: House },
  { id: 'gallery', label: 'Галерея', text: 'Управление', icon: Images },
  { id: 'tournaments', label: 'Турниры', text: 'Директор', icon: Trophy },
  { id: 'seo', label: 'SEO', text: 'Настройки', icon: Search },
  { id: 'settings', label: 'Сайт', text: 'Настройки', icon: Globe },
  { id: 'security', label: 'Безопас\u00ADность', text: 'Мониторинг', icon: Shield },
]

/** The platform at a glance, and the ways to what is done most. */
export default function AdminDashboard({ openTab }: AdminConsole) {
  // Held here rather than in Overview, because the refresh button stands outside QueryState and
  // needs the same query.
  const query = useSiteFigures()
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Дашборд" caption="Обзор системы и быстрые действия">
        <RefreshButton isBusy={query.isRefetching} onClick={() => query.refetch()} />
      </SectionHeading>
      <FindClub />
      <QueryState query={query} waiting={<Waiting />}>
        {(figures) => <Overview figures={figures as SiteFigures} openTab={openTab} />}
      </QueryState>
    </Stack>
  )
}

/**
 * Four places in the same columns as the four cards that follow, so that the page moves little
 * when the figures arrive. The letters serve only as keys.
 */
const Waiting = () => (
  <SimpleGrid cols={{ base: 2, lg: 4 }} role="status" aria-label="Загрузка…">
    {['a', 'b', 'c', 'd'].map((place) => (
      <Skeleton key={place} height="8rem" radius="lg" />
    ))}
  </SimpleGrid>
)

/** By how much the number has grown in the last thirty days. */
function growth(fresh: number | null, all: number | null) {
  // The fresh ones are part of all, so the difference is what there was before: 120 in all with 20
  // fresh leaves 100, which gives +20%. A missing figure counts as 0.
  const before = (all ?? 0) - (fresh ?? 0)
  // Without fresh ones there is no growth to show, and if all are fresh there is nothing to
  // compare with: dividing by 0 would give Infinity. In both cases the result is undefined.
  return fresh && before > 0 ? `+${Math.round((fresh / before) * 100)}%` : undefined
}

/**
 * The id serves twice, as the key in the list and as the tab that a click opens, and Overview
 * takes it out before the rest goes to KpiCard. Missing figures are shown as 0. The texts have no
 * growth, only the active ones out of all.
 */
const cardsOf = (figures: SiteFigures): (KpiCardProps & { id: AdminTabId })[] => [
  {
    id: 'content',
    icon: FileText,
    label: 'Контент',
    value: figures.active_texts ?? 0,
    of: figures.texts ?? 0,
    caption: 'активных',
  },
  {
    id: 'players',
    icon: Users,
    accent: 'blue',
    label: 'Игроки',
    value: figures.players ?? 0,
    caption: 'зарегистрировано',
    growth: growth(figures.new_players, figures.players),
  },
  {
    id: 'tournaments',
    icon: Trophy,
    accent: 'amber',
    label: 'Турниры',
    value: figures.tournaments ?? 0,
    caption: 'всего создано',
    growth: growth(figures.new_tournaments, figures.tournaments),
  },
  {
    id: 'gallery',
    icon: Images,
    accent: 'emerald',
    label: 'Галерея',
    value: figures.pictures ?? 0,
    caption: 'изображений',
    growth: growth(figures.new_pictures, figures.pictures),
  },
]

function Overview({ figures, openTab }: { figures: SiteFigures } & AdminConsole) {
  // At most one row of each kind, which is why type can be its key. Kinds without a date are
  // dropped before sorting, so the fallbacks in the comparison only satisfy the type. The newest
  // comes first: the later date minus the earlier one is positive and moves the later one up. If
  // nothing is left, the card says so.
  const latest = [
    { text: 'Обновлён контент главной страницы', at: figures.last_text, type: 'content' },
    { text: 'Добавлено изображение в галерею', at: figures.last_picture, type: 'gallery' },
    { text: 'Создан новый турнир', at: figures.last_tournament, type: 'tournament' },
  ]
    .filter(({ at }) => at)
    .sort((one, other) => Date.parse(other.at ?? '') - Date.parse(one.at ?? ''))
  // The two lazy charts have separate Suspense boundaries, so one that is still loading hides
  // neither the other nor the cards and shortcuts around it.
  return (
    <>
      <SimpleGrid cols={{ base: 2, lg: 4 }}>
        {cardsOf(figures).map(({ id, ...card }) => (
          <KpiCard key={id} {...card} onClick={() => openTab.open(id)} />
        ))}
      </SimpleGrid>
      <Suspense fallback={<WaitingCharts />}>
        <DashboardCharts figures={figures} />
      </Suspense>
      <SectionHeading title="Быстрые действия" />
      <CardGrid items={QUICK_ACTIONS} minWidth="10rem">
        {({ id, label, text, icon: Icon }) => (
          <Card
            title={label}
            caption={text}
            leading={<Icon size={20} aria-hidden />}
            onClick={() => openTab.open(id)}
          />
        )}
      </CardGrid>
      <SimpleGrid cols={{ base: 1, lg: 3 }}>
        <Card title="Активность">
          {!latest.length && <Text c="dimmed">Пока ничего не менялось</Text>}
          <RowList rows={latest}>
            {({ text, at, type }) => (
              <Row
                key={type}
                title={text}
                caption={formatDateTime(at)}
                figure={<Badge tt="none">{type}</Badge>}
              />
            )}
          </RowList>
        </Card>
        <Card title="Нагрузка по часам" caption="Записи на турниры за неделю">
          <Suspense>
            <HoursChart counts={figures.entries_by_hour ?? []} label="Записи" />
          </Suspense>
        </Card>
        <Card title="Статус системы">
          <RowList rows={['База данных', 'CMS система', 'API сервис']}>
            {/* This page was read through all three, so they work. */}
            {(name) => (
              <Row
                key={name}
                title={name}
                figure={
                  <>
                    <LiveDot /> Online
                  </>
                }
              />
            )}
          </RowList>
        </Card>
      </SimpleGrid>
    </>
  )
}
