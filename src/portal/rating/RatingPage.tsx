/*
 * Reads the leaderboard for three headline figures and the player's own standing, and leaves the
 * list itself to `RatingList`, which gets its texts from here. The screen's width decides on the
 * wording and on where the own standing goes. A press on a player opens him through the address,
 * and `PlayerInAddress` at the end shows whoever is named there.
 */
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useTranslation } from '@/core/texts/texts.ts'
import { OwnStanding } from '@/player/leaderboard/OwnStanding.tsx'
import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { RatingList } from '@/player/leaderboard/RatingList.tsx'
import { RatingName } from '@/player/RatingName.tsx'
import { PlayerInAddress, usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'

/**
 * Shown as the best rating when the board has none to give: a `bestRating` of 0 becomes 100.
 */
const BEGINNERS_RATING = 100

/** Everybody who plays in the city's public clubs, by his rating. */
export default function RatingPage() {
  const { t } = useTranslation()
  const isWide = useScreen('desktop')
  // Undefined until read. The figures show `…` meanwhile, so the page's frame is there from the
  // start.
  const { data: board } = useLeaderboard()
  const player = usePlayerInAddress()
  const own = useOwnStanding(undefined, board)
  // False when there is no own standing, which React renders as nothing.
  const standing = own !== null && <OwnStanding own={own} />
  // The standing is placed once: beside the list on a wide screen, inside it on a narrow one. Both
  // places test `isWide`, so they have to be changed together. `RatingName` carries a key because
  // it sits in an array of columns.
  return (
    <PublicPage width="public" head={{ pageSlug: 'rating' }} isRefreshable aside={isWide && standing}>
      <SectionHeading
        level={1}
        title={t(isWide ? 'rating.pageTitle' : 'rating.title')}
        caption={t('rating.subtitle')}
      />
      <Figures
        isAboveList
        items={[
          [
            t(isWide ? 'rating.allPlayersLabel' : 'rating.totalPlayers'),
            board ? formatNumber(board.ranked) : '…',
          ],
          [
            t(isWide ? 'rating.gamesPlayedLabel' : 'rating.gamesPlayed'),
            board ? formatNumber(board.games) : '…',
          ],
          [
            t(isWide ? 'rating.bestRating' : 'rating.topRating'),
            board ? formatNumber(board.bestRating || BEGINNERS_RATING) : '…',
          ],
        ]}
      />
      <RatingList
        onPlayerClick={({ id }) => player.open(id)}
        texts={{
          find: t('rating.findPlayer'),
          nobody: t('rating.noPlayers'),
          notFound: t('rating.playerNotFound'),
          loading: t('rating.loadingRating'),
          more: t('common.showMore'),
          columns: [
            t('rating.nickname'),
            t('rating.winsHeader'),
            <RatingName key="rating" rating="earned">
              {t('rating.ratingHeader')}
            </RatingName>,
          ],
          periods: [
            { value: 'all', label: t('common.allTime') },
            { value: 'month', label: t('common.month') },
            { value: 'week', label: t('common.week') },
          ],
        }}
      >
        {!isWide && standing}
      </RatingList>
      <PlayerInAddress known={board?.players} />
    </PublicPage>
  )
}
