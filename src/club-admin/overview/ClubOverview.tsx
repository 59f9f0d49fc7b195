/*
 * Builds the start page of the club's panel from two queries, the club's counts and its open
 * tournaments. The header appears at once and takes the counts when they come; the body waits for
 * both answers. `Overview` then summarizes the tournaments and shares the result among the running
 * ones, the figures and the lists, while the counts feed the cards and the charts. Most clicks
 * lead through `openTab` to another tab of the panel.
 */
import { SimpleGrid, Skeleton } from '@mantine/core'
import { BarChart3, Globe, ScrollText, TrendingUp, Trophy, Users } from 'lucide-react'
import { Suspense } from 'react'
import { useMayOpen } from '@/core/session/may-open.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { KpiCard, type KpiCardProps } from '@/ui/figures/KpiCard.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { FirstTournament } from '../FirstTournament.tsx'
import type { ClubAdminTab, ClubPanel } from '../panel.ts'
import { type ClubCounts, summarize } from './figures.ts'
import { OverviewHeader } from './OverviewHeader.tsx'
import { OverviewLists } from './OverviewLists.tsx'
import { type OpenTournament, useClubFigures, useOpenTournaments } from './queries.ts'
import { RunningTournaments } from './RunningTournaments.tsx'

/**
 * Loaded as a chunk of its own. The `Suspense` boundary in `Overview` stands around the charts
 * alone, so the other parts show while it is fetched.
 */
const OverviewCharts = lazyPart(() => import('./OverviewCharts.tsx'))

/** The club at a glance: what is going on, what comes next, and how it has been. */
export default function ClubOverview(panel: ClubPanel) {
  // Also handed to the header outside of `QueryState`, where `data` is still undefined during
  // loading.
  const figures = useClubFigures(panel.clubId)
  // Both queries are started here, side by side. The nesting below orders only what is shown, so
  // the second doesn't wait for the first. Its `isEmpty` is fixed to false because a club with no
  // open tournament still needs its cards, charts and links.
  const tournaments = useOpenTournaments(panel.clubId)
  return (
    <SimpleGrid cols={1}>
      <OverviewHeader club={panel.club} figures={figures.data} />
      <QueryState query={figures} waiting={<WaitingOverview />}>
        {(counts) => (
          <QueryState query={tournaments} waiting={<WaitingOverview />} isEmpty={() => false}>
            {(open) => <Overview {...panel} figures={counts} tournaments={open} />}
          </QueryState>
        )}
      </QueryState>
    </SimpleGrid>
  )
}

/**
 * Four blocks in the same columns as the four cards that replace them, two abreast on narrow
 * screens and four on wide ones, so the layout shifts little when the data arrives.
 */
const WaitingOverview = () => (
  <SimpleGrid cols={{ base: 2, lg: 4 }} role="status" aria-label="Загрузка…">
    {['a', 'b', 'c', 'd'].map((place) => (
      <Skeleton key={place} height="8rem" radius="lg" />
    ))}
  </SimpleGrid>
)

/** The club in four figures, each with the tab that it comes from. */
const kpiCards = (figures: ClubCounts): (KpiCardProps & { tab: ClubAdminTab })[] => [
  {
    tab: 'tournaments',
    icon: Trophy,
    label: 'Турниры',
    value: figures.tournaments,
    caption: `${figures.finished} завершено`,
    trend: figures.running > 0 && `${figures.running} LIVE`,
    points: figures.finished_by_day,
  },
  { tab: 'players', icon: Users, accent: 'blue', label: 'Участники', value: figures.members },
  {
    tab: 'leaderboard',
    icon: TrendingUp,
    accent: 'amber',
    label: 'RPS заработано',
    value: figures.points,
    caption: 'очков всего',
    points: figures.results_by_day,
  },
  {
    tab: 'ratings',
    icon: BarChart3,
    accent: 'emerald',
    label: 'Результатов',
    value: figures.results,
    caption: 'записей в рейтинге',
  },
]

/**
 * Both additions are loaded data, never undefined: the component is rendered only inside the two
 * `QueryState` wrappers.
 */
interface OverviewProps extends ClubPanel {
  figures: ClubCounts
  tournaments: OpenTournament[]
}

function Overview({ clubId, openTab, figures, tournaments }: OverviewProps) {
  // Summarized once, so the section of running tournaments and the row of figures show the same
  // `points`.
  const { running, toCome, playing, entries, points } = summarize(tournaments)
  // Goes to the tournaments tab and passes the id along as its `tournament` parameter.
  const openTournament = (id: string) => openTab.open('tournaments', { tournament: id })
  // True at a count of 0. The club then gets the invitation to its first tournament, and the lists
  // below receive no `openTab`.
  const isNew = !figures.tournaments
  // Of each card, `tab` is split off before the spread: it is the React key and the target of the
  // click, not a property of `KpiCard`. Two cards must therefore not share a tab.
  return (
    <>
      {isNew && <FirstTournament openTab={openTab} />}
      <SimpleGrid cols={{ base: 2, lg: 4 }}>
        {kpiCards(figures).map(({ tab, ...card }) => (
          <KpiCard key={tab} {...card} onClick={() => openTab.open(tab)} />
        ))}
      </SimpleGrid>
      {running.length > 0 && (
        <RunningTournaments tournaments={running} playing={playing} points={points} onOpen={openTournament} />
      )}
      <Suspense fallback={<WaitingCharts />}>
        <OverviewCharts figures={figures} />
      </Suspense>
      <Figures
        items={[
          ['RPS пул (live)', formatNumber(points)],
          ['Регистрации', entries],
          ['Запланировано', toCome.length],
          ['Live турниров', running.length],
        ]}
      />
      <OverviewLists clubId={clubId} toCome={toCome} openTab={isNew ? undefined : openTab} />
      <QuickLinks clubId={clubId} openTab={openTab} />
    </>
  )
}

function QuickLinks({ clubId, openTab }: Pick<ClubPanel, 'clubId' | 'openTab'>) {
  // Asked only for the public page, which has an address of its own. The other two links switch
  // tabs within the panel and are shown without asking.
  const mayOpen = useMayOpen()
  // The same path goes into the permission check and into the link, so the card can't lead
  // elsewhere than was checked.
  const clubPage = `/club/${clubId}`
  // Takes the icon as a component, not as an element, so size and `aria-hidden` are set in one
  // place; the label beside it carries the meaning.
  const withIcon = (Icon: typeof Globe, label: string) => (
    <>
      <Icon size={20} aria-hidden /> {label}
    </>
  )
  return (
    <SimpleGrid minColWidth="14rem" autoFlow="auto-fit">
      <Card
        title={withIcon(TrendingUp, 'Рейтинг')}
        caption="ELO и RPS"
        onClick={() => openTab.open('leaderboard')}
      />
      {mayOpen(clubPage) && (
        <Card title={withIcon(Globe, 'Клуб')} caption="Публичная страница" to={clubPage} />
      )}
      <Card
        title={withIcon(ScrollText, 'Аудит')}
        caption="История действий"
        onClick={() => openTab.open('audit')}
      />
    </SimpleGrid>
  )
}
