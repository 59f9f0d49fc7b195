/*
 * Shows the play at the online tables as figures, charts and three tabs of events, tables and
 * tournaments. One switch, `isLive`, governs the polling of `usePlay`, the health request and the
 * subscription of `useEventFeed`. The last reading and the feed serve each other: a reading hands
 * its all-ins to the feed, and a change seen by the feed asks for a new reading, so the figures
 * need not wait for the next poll. A pause stops this traffic but leaves what is already on
 * screen.
 */
import { ActionIcon, Badge, Button, Group, SimpleGrid, Skeleton, Stack } from '@mantine/core'
import { CircleDollarSign, Gauge, Pause, Play, RefreshCw, Scale, Spade, Timer, Users } from 'lucide-react'
import { Suspense, useState } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useServerHealth } from '../server/health.ts'
import { EventFeed } from './EventFeed.tsx'
import { LiveTables, LiveTournaments } from './LiveLists.tsx'
import { LiveStatCard } from './LiveStatCard.tsx'
import { usePlay } from './queries.ts'
import { useEventFeed } from './use-event-feed.ts'

/**
 * Loaded when the figures are first rendered; the Skeleton in the Suspense below holds the place
 * until then.
 */
const LiveCharts = lazyPart(() => import('./LiveCharts.tsx'))

const WATCHING_MS = 20_000

/** What goes on at the online tables right now. */
export default function LivePokerMonitorTab() {
  const [isLive, setIsLive] = useState(true)
  // Called for its effect, as the result is not used here. A pause passes `false` instead of the
  // interval.
  useServerHealth(isLive && WATCHING_MS)
  const play = usePlay(isLive)
  // Timer, button and event feed can ask at nearly the same moment. With `cancelRefetch: false` a
  // later call joins the reading under way; by default it would cancel that one and start again,
  // so a stream of changes could keep putting off the result.
  const refresh = () => play.refetch({ cancelRefetch: false })
  // `play.data` is undefined until the first reading is in, and the feed takes that as no all-ins.
  const feed = useEventFeed(isLive, play.data?.allIns, refresh)
  return (
    <Stack gap="lg">
      <SectionHeading
        title={
          <Group gap="sm">
            Real-time Dashboard
            <Badge color={isLive ? 'live' : 'gray'} leftSection={isLive && <LiveDot />}>
              {isLive ? 'LIVE' : 'PAUSED'}
            </Badge>
          </Group>
        }
        caption="Мониторинг активности в реальном времени"
      >
        <Button
          variant="light"
          color={isLive ? 'warning' : 'live'}
          leftSection={isLive ? <Pause size={18} aria-hidden /> : <Play size={18} aria-hidden />}
          onClick={() => {
            setIsLive(!isLive)
            // `isLive` is still the value from before the click, so this runs on resuming, not on
            // pausing: the figures are brought up to date at once rather than after a full
            // interval.
            if (!isLive) refresh()
          }}
        >
          {isLive ? 'Пауза' : 'Live'}
        </Button>
        <ActionIcon aria-label="Обновить" onClick={refresh}>
          <RefreshCw size={18} />
        </ActionIcon>
      </SectionHeading>
      <QueryState query={play}>
        {(play) => (
          <>
            <SimpleGrid component="dl" m={0} cols={{ base: 2, sm: 3, lg: 6 }} spacing="sm">
              <LiveStatCard
                icon={Users}
                label="Игроки онлайн"
                value={formatNumber(play.activePlayers)}
                isRising={play.activePlayers > 0}
              />
              <LiveStatCard icon={Spade} label="Активные столы" value={formatNumber(play.activeTables)} />
              <LiveStatCard icon={Timer} label="Раздачи в игре" value={formatNumber(play.activeHands)} />
              <LiveStatCard
                icon={CircleDollarSign}
                label="Всего в банках"
                value={formatNumber(play.totalPot)}
                suffix="chips"
              />
              <LiveStatCard icon={Gauge} label="Раздач/мин" value={formatNumber(play.handsPerMinute)} />
              <LiveStatCard icon={Scale} label="Ср. банк" value={formatNumber(play.avgPotSize)} />
            </SimpleGrid>
            <Suspense fallback={<Skeleton height="17rem" radius="lg" />}>
              <LiveCharts samples={play.samples} />
            </Suspense>
            <PanelTabs
              label="Что происходит"
              tabs={[
                {
                  id: 'events',
                  label: 'События',
                  count: feed.events.length || undefined,
                  content: <EventFeed events={feed.events} onClear={feed.clear} />,
                },
                {
                  id: 'tables',
                  label: 'Столы',
                  count: play.tables.length,
                  content: <LiveTables tables={play.tables} />,
                },
                {
                  id: 'tournaments',
                  label: 'Турниры',
                  count: play.tournaments.length,
                  content: <LiveTournaments tournaments={play.tournaments} />,
                },
              ]}
            />
          </>
        )}
      </QueryState>
    </Stack>
  )
}
