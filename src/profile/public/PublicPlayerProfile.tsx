import { Button } from '@mantine/core'
import { ArrowLeft, Swords, UserX } from 'lucide-react'
import { lazy, Suspense, useState } from 'react'
import { Link, useParams } from 'react-router'
import { SeoHead } from '@/core/seo/SeoHead.tsx'
import { MobileHeader } from '@/core/shell/MobileHeader.tsx'
import { SiteFooter } from '@/core/shell/SiteFooter.tsx'
import { useSite } from '@/core/site/site.ts'
import type { Player } from '@/player/own-player.ts'
import { computeGlobalRps } from '@/tournament/results/global-rps.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatDayOfYear, formatNumber, formatSigned } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { EmptyState, WaitingRows, WaitingState } from '@/ui/States.tsx'
import { Achievements } from '../Achievements.tsx'
import { buildAchievements } from '../achievements.ts'
import { ClanInviteButton } from '../family/ClanInviteButton.tsx'
import { getWinRate } from '../form.ts'
import { GameHistory } from '../GameHistory.tsx'
import { HeadToHeadDialog } from '../head-to-head/HeadToHeadDialog.tsx'
import { type ProfileResult, usePlayerHistory } from '../queries.ts'
import { buildRatingHistory } from '../rating-history.ts'
import { getPrizeRps, toResultCard } from '../result-card/card.ts'
import { ShareResultCard } from '../result-card/ShareResultCard.tsx'
import { PlayerClubs } from './PlayerClubs.tsx'
import { PublicHead } from './PublicHead.tsx'
import classes from './PublicPlayerProfile.module.css'
import { describePlayerPage } from './page-head.ts'
import { usePlayerClubs, usePublicPlayer } from './queries.ts'

const RatingChart = lazy(() => import('../RatingChart.tsx'))

const SHOWN_RESULTS = 100
/** With fewer points a line says nothing. */
const LEAST_POINTS = 3

/** What anybody may see of a player, signed in or not. */
export default function PublicPlayerProfile() {
  const { id = '' } = useParams()
  return (
    <>
      <MobileHeader />
      <QueryState
        query={usePublicPlayer(id)}
        waiting={<WaitingState full />}
        isEmpty={(player) => !player}
        empty={
          <EmptyState icon={UserX} title="Игрок не найден" full>
            <BackToRating label="К рейтингу" />
          </EmptyState>
        }
      >
        {(player) => player && <PublicProfile key={player.id} player={player} />}
      </QueryState>
      <div className={classes.footer}>
        <SiteFooter />
      </div>
    </>
  )
}

function BackToRating({ label }: { label: string }) {
  const { hasScreen } = useSite()
  const [to, text] = hasScreen('/rating') ? ['/rating', label] : ['/', 'На главную']
  return (
    <Button component={Link} to={to} variant="subtle" color="gray" leftSection={<ArrowLeft size={18} />}>
      {text}
    </Button>
  )
}

function PublicProfile({ player }: { player: Player }) {
  const history = usePlayerHistory(player.id, { limit: SHOWN_RESULTS })
  const clubs = usePlayerClubs(player.id)
  const [isComparing, setIsComparing] = useState(false)
  const { results = [], summary } = history.data ?? {}
  const rank = summary?.globalRank ?? undefined
  const globalRps = history.data ? computeGlobalRps(results, new Date()).globalRps : 0
  const head = describePlayerPage(player, location.origin)
  const average = summary?.averageChange ?? 0
  const averageChange = <span data-change={average < 0 ? 'loss' : 'gain'}>{formatSigned(average)}</span>
  return (
    <main className={classes.page}>
      <SeoHead
        pageSlug="player-profile"
        defaultTitle={head.title}
        defaultDescription={head.description}
        defaultImage={head.image}
      />
      <nav className={classes.tools}>
        <BackToRating label="Назад к рейтингу" />
        <ShareResultCard {...toResultCard(player, findBest(results))} globalRank={rank} />
        <Button leftSection={<Swords size={18} />} onClick={() => setIsComparing(true)}>
          Сравнить
        </Button>
        <ClanInviteButton playerId={player.id} />
      </nav>
      <PublicHead player={player} rank={rank} globalRps={globalRps} clubs={clubs.length} />
      <Figures
        items={[
          ['Побед', formatNumber(player.wins)],
          ['Турниров', formatNumber(player.games_played)],
          ['Win%', `${getWinRate({ gamesPlayed: player.games_played, wins: player.wins })}%`],
          ['Топ-3', formatNumber(summary?.topThree)],
          ['Ср. позиция', summary?.averagePlace ?? 0],
          ['Ср. ELO±', averageChange],
        ]}
      />
      <div className={classes.columns}>
        <div>
          <Trend results={results} rating={player.elo_rating} />
          <Card title="История турниров" caption={describeCount(results.length, summary?.results ?? 0)}>
            <QueryState query={history} waiting={<WaitingRows />}>
              {() =>
                results.length ? (
                  <div className={classes.history}>
                    <GameHistory results={results} when={formatDayOfYear} below={showPrize} />
                  </div>
                ) : (
                  <EmptyState title="Нет результатов" />
                )
              }
            </QueryState>
          </Card>
        </div>
        <div>
          <Achievements achievements={summary && buildAchievements(player, summary)} />
          {clubs.length > 0 && <PlayerClubs clubs={clubs} />}
        </div>
      </div>
      <HeadToHeadDialog player={player} open={isComparing} onClose={() => setIsComparing(false)} />
    </main>
  )
}

const RESULTS = ['результат', 'результата', 'результатов'] as const

const describeCount = (shown: number, all: number) =>
  shown < all ? `${counted(all, RESULTS)}, показаны последние ${shown}` : counted(all, RESULTS)

const findBest = (results: ProfileResult[]) =>
  results.reduce<ProfileResult | undefined>(
    (best, result) => ((result.position ?? Infinity) < (best?.position ?? Infinity) ? result : best),
    undefined,
  )

const showPrize = ({ prize_amount }: ProfileResult) =>
  getPrizeRps(prize_amount) !== undefined && `💰 ${formatNumber(prize_amount)}`

function Trend({ results, rating }: { results: ProfileResult[]; rating: number }) {
  const points = buildRatingHistory(results, rating)
  if (points.length < LEAST_POINTS) return null
  return (
    <Card title="Динамика рейтинга">
      <Suspense fallback={<WaitingRows count={3} />}>
        <RatingChart points={points} unit="ELO" />
      </Suspense>
    </Card>
  )
}
