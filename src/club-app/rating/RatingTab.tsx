/*
 * Shows the rating of one club, or of all when none is given, together with the viewer's standing.
 * The board read here serves the heading's total and that standing, while RatingList receives only
 * the club id and not this board.
 */
import { OwnStanding } from '@/player/leaderboard/OwnStanding.tsx'
import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { RatingList } from '@/player/leaderboard/RatingList.tsx'
import { RatingName } from '@/player/RatingName.tsx'
import type { Rating } from '@/player/ratings.ts'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Columns } from '../Columns.tsx'
import type { ClubAppScope } from '../scope.ts'

/**
 * The heading in the third column is an element inside an array, hence its key. `as const` fixes
 * the result as a tuple of three instead of a loose array.
 */
const nameColumns = (rating: Rating) =>
  [
    'Никнейм',
    'Побед',
    <RatingName key="rating" rating={rating}>
      Рейтинг
    </RatingName>,
  ] as const

/** Who stands where, and how far one's own next rank is. */
export default function RatingTab({ club, openTab }: ClubAppScope) {
  const { data: board } = useLeaderboard({ clubId: club?.id })
  const own = useOwnStanding(club?.id, board)
  const player = usePlayerInAddress()
  const isWide = useScreen('desktop')
  // Built once and used in two spots: it goes to the aside, and below desktop width also inside
  // the list. A null standing turns this into false, which React renders as nothing; an undefined
  // one still renders OwnStanding.
  const standing = own !== null && <OwnStanding own={own} onClick={() => openTab.open('profile')} />
  return (
    <Columns aside={standing}>
      <SectionHeading level={1} title="Рейтинг" caption={board && counted(board.ranked, PLAYERS)} />
      <RatingList
        clubId={club?.id}
        texts={{ columns: nameColumns(club ? 'club' : 'earned') }}
        onPlayerClick={({ id }) => player.open(id)}
      >
        {!isWide && standing}
      </RatingList>
    </Columns>
  )
}
