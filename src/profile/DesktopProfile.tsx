import { Button } from '@mantine/core'
import { lazy, Suspense, useState } from 'react'
import { Link } from 'react-router'
import { getRatingBand } from '@/core/ranks/player-statuses.ts'
import { StatusCarousel } from '@/core/ranks/StatusCarousel.tsx'
import { SiteFooter } from '@/core/shell/SiteFooter.tsx'
import { useSite } from '@/core/site.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatNumber, formatSigned, GAMES } from '@/ui/format.ts'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { Achievements } from './Achievements.tsx'
import { ClanSection } from './family/ClanSection.tsx'
import { getPrizeStreak, getRatingChange } from './form.ts'
import { GameHistory } from './GameHistory.tsx'
import { LiveTournamentBanner } from './LiveTournamentBanner.tsx'
import classes from './Profile.module.css'
import { ProfileHead } from './ProfileHead.tsx'
import type { ProfileResult } from './queries.ts'
import { RecentForm } from './RecentForm.tsx'
import { RegistrationRows } from './registrations/RegistrationRows.tsx'
import { PlayerTickets } from './tickets/PlayerTickets.tsx'
import type { ProfileArrangementProps } from './use-profile.ts'
import { DiamondWallet } from './wallet/DiamondWallet.tsx'

const RatingChart = lazy(() => import('./RatingChart.tsx'))

const IN_CHART = 15
const IN_HISTORY = 8

/** The profile in two columns: what happens in the wide one, what he has in the narrow one. */
export function DesktopProfile({
  profile,
  onChooseAvatar,
  onOpenLobby,
  onOpenResult,
}: ProfileArrangementProps) {
  const { player, stats, summary, results, playing, registrations } = profile
  const streak = getPrizeStreak(results)
  return (
    <>
      <main className={classes.columns}>
        {playing && (
          <div className={classes.whole}>
            <LiveTournamentBanner registration={playing} action="Открыть лобби" onOpen={onOpenLobby} />
          </div>
        )}
        <div className={classes.stack}>
          <ProfileHead
            profile={profile}
            winRateLabel="% винрейт"
            progress={profile.progress || getRatingBand(stats.rating)}
            onChooseAvatar={onChooseAvatar}
          />
          <Figures
            items={[
              ['Игр', formatNumber(stats.gamesPlayed)],
              ['Побед', formatNumber(stats.wins)],
              ['Топ-3', formatNumber(summary?.topThree)],
              ['Винрейт', `${profile.winRate}%`],
              summary?.knockouts
                ? ['🥊 Нокауты', formatNumber(summary.knockouts)]
                : ['Ср. место', summary?.averagePlace?.toFixed(1) ?? '-'],
              ['Лучший', summary?.bestPlace ? `#${summary.bestPlace}` : '-'],
            ]}
          />
          <Trend results={results} />
          <RegistrationRows registrations={registrations} onOpenLobby={onOpenLobby} />
          <History results={results} total={summary?.results ?? 0} onOpen={onOpenResult} />
        </div>
        <div className={classes.stack}>
          <Card
            title="Серия призов"
            caption={streak ? `${streak} подряд!` : 'Нет серии'}
            actions={streak > 0 && <strong>🔥 {streak}</strong>}
          >
            {results.length > 0 && (
              <>
                <span className={classes.quiet}>Форма (последние 5)</span>
                <RecentForm results={results} />
              </>
            )}
          </Card>
          <Achievements achievements={profile.achievements} />
          <StatusCarousel {...stats} manualRank={player.manual_rank} />
          <ClanSection />
          <DiamondWallet playerId={player.id} />
          <PlayerTickets playerId={player.id} />
          <QuickLinks />
        </div>
      </main>
      <SiteFooter />
    </>
  )
}

function Trend({ results }: { results: ProfileResult[] }) {
  const change = getRatingChange(results)
  const points = results
    .slice(0, IN_CHART)
    .toReversed()
    .map(({ elo_after }, index) => ({ label: `Игра ${index + 1}`, rating: elo_after ?? 0 }))
  return (
    <Card title="Динамика RPS" actions={change !== 0 && <strong>{formatSigned(change)} за период</strong>}>
      {points.length ? (
        <Suspense fallback={<WaitingRows count={3} />}>
          <RatingChart points={points} unit="RPS" />
        </Suspense>
      ) : (
        <EmptyState title="Сыграйте турниры для графика" />
      )}
    </Card>
  )
}

interface HistoryProps {
  /** The newest. */
  results: ProfileResult[]
  total: number
  onOpen: (result: ProfileResult) => void
}

function History({ results, total, onOpen }: HistoryProps) {
  const [isWhole, setIsWhole] = useState(false)
  const hasMore = results.length > IN_HISTORY
  return (
    <Card
      title="История игр"
      actions={
        <span className={classes.quiet}>
          {results.length < total && `${results.length} из `}
          {counted(total, GAMES)}
        </span>
      }
    >
      {results.length ? (
        <GameHistory results={isWhole ? results : results.slice(0, IN_HISTORY)} withTime onOpen={onOpen} />
      ) : (
        <EmptyState title="Сыграйте турниры для истории" />
      )}
      {hasMore && (
        <Button variant="subtle" onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? 'Свернуть' : `Показать все (${results.length})`}
        </Button>
      )}
    </Card>
  )
}

const LINKS = [
  ['/tournaments', 'Мои турниры'],
  ['/rating', 'Рейтинг игроков'],
  ['/about', 'О клубе'],
] as const

function QuickLinks() {
  const { hasScreen } = useSite()
  const links = LINKS.filter(([path]) => hasScreen(path))
  return (
    <>
      {links.length > 0 && (
        <Card title="Быстрые действия">
          {links.map(([path, label]) => (
            <Button key={path} component={Link} to={path} variant="default">
              {label}
            </Button>
          ))}
        </Card>
      )}
      {hasScreen('/tournaments') && (
        <Card
          tone="accent"
          title="Сыграй ещё!"
          caption="Запишись на ближайший турнир"
          to="/tournaments"
          actions={<strong>Играть</strong>}
        />
      )}
    </>
  )
}
