/*
 * Builds the public page of a player from the id in the address. The outer component finds the
 * player, moves to his present address if the id differs, and shows waiting or absence until there
 * is one. The inner one then fetches form, history and clubs separately, each part of the page
 * filling in as its answer comes. The latest results feed the chart, the list and the card to
 * share, while the summary gives the totals, the averages and the place.
 */
import { Button } from '@mantine/core'
import { ArrowLeft, UserX } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { Link, Navigate, useLocation, useParams } from 'react-router'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useSite } from '@/core/site/site.ts'
import { useGlobalRps } from '@/player/global-rps.ts'
import type { Player } from '@/player/own-player.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatDayOfYear, formatNumber, formatSigned } from '@/ui/text/format.ts'
import { Achievements } from '../Achievements.tsx'
import { buildAchievements } from '../achievements.ts'
import { ClanInviteButton } from '../family/ClanInviteButton.tsx'
import { ComparisonButton } from '../head-to-head/ComparisonButton.tsx'
import { getWinRate } from '../history/form.ts'
import { GameHistory } from '../history/GameHistory.tsx'
import { RatingChart } from '../history/RatingChart.tsx'
import { buildRatingHistory } from '../history/rating-history.ts'
import { type ProfileResult, usePlayerHistory } from '../queries.ts'
import { getPrizeRps, toResultCard } from '../result-card/card.ts'
import { ShareResultCard } from '../result-card/ShareResultCard.tsx'
import { PlayerClubs } from './PlayerClubs.tsx'
import { PublicHead } from './PublicHead.tsx'
import classes from './PublicPlayerProfile.module.css'
import { describePlayerPage } from './page-head.ts'
import { usePlayerClubs, usePublicPlayer } from './queries.ts'

/**
 * Both the limit asked for and the sign that the list was cut. With 100 shown of 240 the caption
 * gives 240 and says that the last 100 are shown; with 40 shown of 55 it says 40, as the limit
 * wasn't what kept the others out.
 */
const SHOWN_RESULTS = 100
/** With fewer points a line says nothing. */
const LEAST_POINTS = 3

/** What anybody may see of a player, signed in or not. */
export default function PublicPlayerProfile() {
  const { id = '' } = useParams()
  // Kept for the redirect below, so that parameters in the address survive it.
  const { search } = useLocation()
  const query = usePublicPlayer(id)
  // The query may answer with a player of another id than the one asked for. The address then
  // changes to his, and replace keeps the old one out of the browser's history, where Back would
  // lead into the same redirect again.
  if (query.data && query.data.id !== id)
    return <Navigate to={{ pathname: `/player/${query.data.id}`, search }} replace />
  // The key starts the profile afresh for another player, so that no state of the former one
  // stays.
  if (query.data) return <PublicProfile key={query.data.id} player={query.data} />
  // Reached without a player. The function inside ignores the answer, because whatever got this
  // far without data to show means that nobody was found.
  return (
    <PublicPage width="public">
      <QueryState query={query}>
        {() => (
          <EmptyState icon={UserX} title="Игрок не найден" text="Возможно, его удалили." level={1}>
            <BackToRating label="К рейтингу" />
          </EmptyState>
        )}
      </QueryState>
    </PublicPage>
  )
}

function BackToRating({ label }: { label: string }) {
  const { hasScreen } = useSite()
  // The label given is used where the site has a rating screen; elsewhere the button leads to the
  // start page and says so.
  const [to, text] = hasScreen('/rating') ? ['/rating', label] : ['/', 'На главную']
  return (
    <Button component={Link} to={to} variant="subtle" color="gray" leftSection={<ArrowLeft size={18} />}>
      {text}
    </Button>
  )
}

function PublicProfile({ player }: { player: Player }) {
  const { data: form } = useGlobalRps(player.id)
  const history = usePlayerHistory(player.id, { limit: SHOWN_RESULTS })
  const clubs = usePlayerClubs(player.id)
  // Until the history is there, results is an empty list and summary is undefined, so all that is
  // derived from them below has to bear both.
  const { results = [], summary } = history.data ?? {}
  const best = findBest(results)
  const rank = summary?.globalRank
  // This location is the browser's own, not the router's: the router's has no origin.
  const head = describePlayerPage(player, location.origin)
  const average = summary?.averageChange ?? 0
  // Zero counts as a gain, and so does the 0 that stands in while the summary is missing.
  const averageChange = <span data-change={average < 0 ? 'loss' : 'gain'}>{formatSigned(average)}</span>
  // The turns set the order of appearing: head, figures, then the achievements together with the
  // trend, then the clubs together with the history. The achievements get undefined until the
  // summary is there. The share button needs a best result, and the clubs' card at least one club.
  return (
    <PublicPage
      width="public"
      head={{
        pageSlug: 'player-profile',
        defaultTitle: head.title,
        defaultDescription: head.description,
        defaultImage: head.image,
      }}
      top={
        <>
          <nav className={classes.tools}>
            <BackToRating label="Назад к рейтингу" />
            {best && <ShareResultCard {...toResultCard(player, best)} globalRank={rank} />}
            <ComparisonButton player={player} />
            <ClanInviteButton playerId={player.id} />
          </nav>
          <Rising turn={0}>
            <PublicHead player={player} form={form} rank={rank} clubs={clubs.length} />
          </Rising>
          <Rising turn={1}>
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
          </Rising>
        </>
      }
      aside={
        <>
          <Rising turn={2}>
            <Achievements achievements={summary && buildAchievements(player, summary)} />
          </Rising>
          {clubs.length > 0 && (
            <Rising turn={3}>
              <PlayerClubs clubs={clubs} />
            </Rising>
          )}
        </>
      }
    >
      <Rising turn={2}>
        <Trend results={results} rating={player.elo_rating} />
      </Rising>
      <Rising turn={3}>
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
      </Rising>
    </PublicPage>
  )
}

/** The parts of the page come one after another. */
const Rising = ({ turn, children }: { turn: number; children: ReactNode }) => (
  <div className={classes.rising} style={{ '--turn': turn } as CSSProperties}>
    {children}
  </div>
)

/**
 * The Russian forms for one, for a few and for many, in the order that counted is given them.
 */
const RESULTS = ['результат', 'результата', 'результатов'] as const

/** Games in clubs that the reader doesn't see count for the player, and are not listed. */
const describeCount = (shown: number, all: number) =>
  shown === SHOWN_RESULTS && shown < all
    ? `${counted(all, RESULTS)}, показаны последние ${shown}`
    : counted(shown, RESULTS)

/**
 * The lowest place wins. A result without a position counts as Infinity and can't win, and the
 * strict comparison keeps the one listed first among equals: of places 4, 2, none and 2 the first
 * 2 is taken. An empty list, or one without positions, gives undefined.
 */
const findBest = (results: ProfileResult[]) =>
  results.reduce<ProfileResult | undefined>(
    (best, result) => ((result.position ?? Infinity) < (best?.position ?? Infinity) ? result : best),
    undefined,
  )

/**
 * Gives false where getPrizeRps finds no prize, so that the game has no such line below it.
 */
const showPrize = ({ prize_amount }: ProfileResult) =>
  getPrizeRps(prize_amount) !== undefined && `💰 ${formatNumber(prize_amount)}`

function Trend({ results, rating }: { results: ProfileResult[]; rating: number }) {
  const points = buildRatingHistory(results, rating)
  // Counted after the history is built, not by the number of results: with 2 points the whole card
  // is left out, with 3 it appears.
  if (points.length < LEAST_POINTS) return null
  return (
    <Card title="Динамика рейтинга">
      <RatingChart points={points} unit="ELO" />
    </Card>
  )
}
