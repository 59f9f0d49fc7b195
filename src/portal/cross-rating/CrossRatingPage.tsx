/*
 * Ties the filters, the ranking and the side column into one page. Period, club and search text go
 * into a single ranking query together with the number of rows wanted; the overview query
 * separately supplies the totals, the side column and the clubs to filter by. The ranking's answer
 * holds the loaded players and the number found, and from these the page decides on the podium,
 * the viewer's own row and the button for more.
 */
import { Button } from '@mantine/core'
import { useState } from 'react'
import { ClubFilter } from '@/club/ClubFilter.tsx'
import { isClubGone } from '@/club/gone-clubs.ts'
import { withMore } from '@/core/backend/all-rows.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useChoiceInAddress, useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useGoneFromAddress } from '@/core/site/in-address.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { useOwnPlayer } from '@/player/own-player.ts'
import { RatingName } from '@/player/RatingName.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { AnimatedCounter } from '@/ui/figures/AnimatedCounter.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { ColourDots } from '@/ui/marks/ColourDots.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { ClubDots } from './ClubDots.tsx'
import { CrossRatingAside } from './CrossRatingAside.tsx'
import classes from './CrossRatingPage.module.css'
import { CrossRatingColumns, CrossRatingRow } from './CrossRatingRow.tsx'
import { OwnCrossRating } from './OwnCrossRating.tsx'
import {
  CROSS_RATING_PAGE,
  type CrossRatedPlayer,
  useCrossRating,
  useCrossRatingOverview,
} from './queries.ts'

/**
 * Serves twice: as the fewest players for whom the podium is shown, and as the most club dots
 * under each name on it.
 */
const PODIUM = 3

/** One ranking of all players over the city's public clubs. */
export default function CrossRatingPage() {
  const { t } = useTranslation()
  const isWide = useScreen('desktop')
  const overview = useCrossRatingOverview()
  // May be undefined; then no row is marked as the viewer's own and no extra row is added.
  const { data: me } = useOwnPlayer()
  const periods = [
    { value: 'all', label: t('common.allTime') },
    { value: 'month', label: t('common.month') },
  ] as const
  const [period, choosePeriod] = useChoiceInAddress<'all' | 'month'>('period', periods)
  const [clubId, chooseClub] = useFilterInAddress('club')
  // The field shows typed, while the query and the conditions below use sought, so what is on
  // screen can be ahead of what is being searched.
  const { sought, typed, type } = useSearchInAddress()
  // Held in component state, so opening the page anew starts from the first page of rows. Changing
  // a filter doesn't reset it: the new ranking is read at the length already reached.
  const [limit, setLimit] = useState(CROSS_RATING_PAGE)
  const byMonth = period === 'month'
  const query = useCrossRating({ clubId, sought, byMonth, limit })
  // Empty both before the overview has loaded and when there are no clubs. That is why the rest of
  // the query is passed to isClubGone along with the list: the list alone can't tell the two
  // apart.
  const clubs = overview.data?.bestClubs ?? []
  useGoneFromAddress(isClubGone({ ...overview, data: clubs }, clubId), t('clubs.gone'), () =>
    chooseClub(null),
  )
  // The podium is hidden during a search, because the first three matches needn't be the top
  // three. The viewer's own row stands above the list only while he isn't among the loaded
  // players: at place 120 with 50 rows loaded he gets it, and it goes once his ordinary row
  // arrives, so he isn't shown twice. The button stays while found exceeds the rows loaded, as
  // with 120 against 50, and shows loading while the earlier rows stand in for the longer list.
  // Pressing the chosen club again clears that filter.
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'cross-rating' }}
      isRefreshable
      aside={overview.data && <CrossRatingAside overview={overview.data} />}
    >
      <SectionHeading level={1} title={t('rating.crossClub')} caption={t('rating.crossClubSubtitle')} />
      <Figures
        isAboveList
        items={[
          [t('rating.playersWithGames'), <AnimatedCounter key="players" value={overview.data?.players} />],
          [t('common.clubs'), <AnimatedCounter key="clubs" value={overview.data?.clubs} />],
          [t('rating.multiClub'), <AnimatedCounter key="several" value={overview.data?.inSeveralClubs} />],
        ]}
      />
      <div className={classes.filters}>
        <SearchField
          label={t('rating.searchPlayer')}
          placeholder={t('rating.searchPlayer')}
          value={typed}
          onChange={type}
        />
        <Choices label="Период" options={periods} value={period} onChange={choosePeriod} />
      </div>
      <ClubFilter
        label={t('common.clubs')}
        clubs={clubs}
        allLabel={t('rating.allClubs')}
        icon={({ primary_color }) => <ColourDots colours={[primary_color]} />}
        value={clubId}
        onChange={(club) => chooseClub(club === clubId ? null : club)}
      />
      <QueryState
        query={query}
        waiting={<WaitingRows label={t('rating.loadingRating')} />}
        isEmpty={({ found }) => !found}
        empty={<EmptyState title={t('rating.playerNotFound')} />}
      >
        {({ players, found }) => (
          <>
            {!sought && players.length >= PODIUM && (
              <Card level={2} title={t('rating.platformPodium')}>
                <LeaderboardPodium
                  topPlayers={players}
                  figure={({ rating }) => rating}
                  note={(player) => <Clubs player={player} />}
                />
              </Card>
            )}
            <SectionHeading title={`${t('rating.leaderboard')} (${formatNumber(found)})`} />
            <CrossRatingColumns>
              <span>
                <RatingName rating="form">{t('rating.rpsPoints')}</RatingName>
              </span>
              {isWide && (
                <>
                  <span>{t('rating.monthDelta')}</span>
                  <span>{t('rating.trend')}</span>
                  <span>{t('common.clubs')}</span>
                </>
              )}
            </CrossRatingColumns>
            {me && !sought && !players.some(({ id }) => id === me.id) && (
              <OwnCrossRating clubId={clubId} byMonth={byMonth} playerId={me.id} />
            )}
            <RowList rows={players}>
              {(player) => <CrossRatingRow key={player.id} player={player} isOwn={player.id === me?.id} />}
            </RowList>
            {found > players.length && (
              <Button
                variant="default"
                loading={query.isPlaceholderData}
                onClick={() => setLimit(withMore(limit))}
              >
                {t('common.showMore')}
              </Button>
            )}
          </>
        )}
      </QueryState>
    </PublicPage>
  )
}

const Clubs = ({ player }: { player: CrossRatedPlayer }) => <ClubDots clubs={player.clubs} most={PODIUM} />
