/*
 * Shows one person's record over several clubs, found by the id in the address. The outer
 * component resolves the player and handles an absent or unknown one; CrossProfile then reads his
 * form, clubs, results and history summary. A single clubs-and-results query feeds the head, the
 * figures, the side column and the main list, so they agree with each other. The club filter lives
 * in Clubs below and narrows only the ratings and games there, not the totals above.
 */
import { Button } from '@mantine/core'
import { ArrowLeft, UserX } from 'lucide-react'
import { Link, useSearchParams } from 'react-router'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import { useGlobalRps } from '@/player/global-rps.ts'
import type { Player } from '@/player/own-player.ts'
import { Achievements } from '@/profile/Achievements.tsx'
import { buildAchievements } from '@/profile/achievements.ts'
import { getWinRate } from '@/profile/history/form.ts'
import { PublicHead } from '@/profile/public/PublicHead.tsx'
import { usePublicPlayer } from '@/profile/public/queries.ts'
import { usePlayerHistory } from '@/profile/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows, WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatKnown, formatNumber } from '@/ui/text/format.ts'
import { ClubDots } from '../cross-rating/ClubDots.tsx'
import { ClubRatings } from './ClubRatings.tsx'
import { GamesByClub } from './GamesByClub.tsx'
import { PersonGames } from './PersonGames.tsx'
import { type PersonOverClubs, usePersonOverClubs } from './queries.ts'
import { RankCard } from './RankCard.tsx'

const RATING = '/cross-rating'

const toColoured = ({ id, name, primary_color }: PersonOverClubs['clubs'][number]) => ({
  id,
  name,
  color: primary_color,
})

/** One person over all the clubs that he plays in. */
export default function CrossProfilePage() {
  const [search] = useSearchParams()
  // Hooks have to run on each render, so the player is queried even with an empty id; the branch
  // on id below decides what is shown then.
  const id = search.get('id') ?? ''
  const query = usePublicPlayer(id)
  // Data comes before the query's state, so a player once loaded stays on the page while he is
  // read again. The key mounts CrossProfile afresh for another id, so no local state passes from
  // one person to the next.
  if (query.data) return <CrossProfile key={id} player={query.data} />
  // Shared by two cases: an address without an id, and a query that ends without a player.
  const missing = (
    <EmptyState level={1} icon={UserX} title="Игрок не найден">
      <Back label="Вернуться к рейтингу" />
    </EmptyState>
  )
  return (
    <PublicPage width="public">
      {id ? (
        <QueryState query={query} waiting={<WaitingState text="Загрузка профиля..." />}>
          {() => missing}
        </QueryState>
      ) : (
        missing
      )}
    </PublicPage>
  )
}

const Back = ({ label }: { label: string }) => (
  <Button component={Link} to={RATING} variant="subtle" color="gray" leftSection={<ArrowLeft size={18} />}>
    {label}
  </Button>
)

function CrossProfile({ player }: { player: Player }) {
  const { data: form } = useGlobalRps(player.id)
  const query = usePersonOverClubs(player.id)
  // Undefined until the query answers. The head and figures are drawn without it, while the club
  // dots and GamesByClub wait for it.
  const person = query.data
  // Only the summary is used here, for the achievements, so a single row of history is enough.
  const { data: history } = usePlayerHistory(player.id, { limit: 1 })
  return (
    <PublicPage
      width="public"
      isRefreshable
      top={
        <>
          <div>
            <Back label="Cross-Club Рейтинг" />
          </div>
          <PublicHead
            player={player}
            form={form}
            clubs={person?.clubs.length ?? 0}
            clubDots={person && <ClubDots clubs={person.clubs.map(toColoured)} />}
          />
          <Figures items={describeGames(person)} />
        </>
      }
      aside={
        <>
          <RankCard player={player} />
          {history && <Achievements achievements={buildAchievements(player, history.summary)} />}
          {person && person.clubs.length > 1 && <GamesByClub clubs={person.clubs} />}
        </>
      }
    >
      <QueryState query={query} waiting={<WaitingRows />}>
        {(found) => <Clubs form={form} person={found} />}
      </QueryState>
    </PublicPage>
  )
}

/**
 * What the page lists below, whichever of his records it stands in: games in clubs, and in tournaments of none. What a club has
 * brought along from earlier books stands with the club alone.
 */
function describeGames(person: PersonOverClubs | undefined) {
  const { clubs = [], results = [] } = person ?? {}
  // Games in clubs are already counted in games_here, so only results without a clan_id are added;
  // taking all results would count club games twice.
  const elsewhere = results.filter(({ clan_id }) => !clan_id)
  // With games_here of 7 and null in two clubs and 2 results outside clubs, this gives 2 + 7 + 0 =
  // 9. Wins are built the same way, a first place counting as a win outside clubs.
  const games = clubs.reduce((sum, club) => sum + (club.games_here ?? 0), elsewhere.length)
  const wins = clubs.reduce(
    (sum, club) => sum + (club.wins_here ?? 0),
    elsewhere.filter((one) => one.position === 1).length,
  )
  // Unlike games and wins, knockouts are summed over all results, in clubs or not. A total of 0
  // drops the figure altogether.
  const knockouts = results.reduce((sum, { knockouts_count }) => sum + knockouts_count, 0)
  // The person && guard passes undefined rather than 0 to formatKnown while the data is still on
  // its way, so that unknown isn't taken for none.
  return [
    ['Игр', formatKnown(person && games)],
    ['Побед', formatKnown(person && wins)],
    ...(knockouts ? [['Нокауты', `🥊 ${formatNumber(knockouts)}`] as const] : []),
    ['Win Rate', `${getWinRate({ gamesPlayed: games, wins })}%`],
  ] as const
}

function Clubs({ form, person }: { form: number | null | undefined; person: PersonOverClubs }) {
  const [clubId, chooseClub] = useFilterInAddress('club')
  // An id that is not among his clubs gives undefined, which both children take as no filter. The
  // object found is an element of person.clubs, as ClubRatings needs for its comparison by
  // identity.
  const club = person.clubs.find(({ id }) => id === clubId)
  return (
    <>
      <ClubRatings clubs={person.clubs} form={form} chosen={club} onChoose={chooseClub} />
      <PersonGames form={form} results={person.results} club={club} onShowAll={() => chooseClub(null)} />
    </>
  )
}
