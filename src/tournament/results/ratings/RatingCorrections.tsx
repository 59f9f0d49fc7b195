/*
 * Lists a player's earlier manual ratings with reason, date and author, each with the new rating
 * and its difference from the old one: 1250 after 1200 gives 50, and a missing value counts as 0.
 */
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDayOfYear, formatNumber } from '@/ui/text/format.ts'
import { useRatingCorrections } from './corrections.ts'

interface RatingCorrectionsProps {
  playerId: string
  clubId?: string
}

/** Who has set the player's rating before, and why. */
export function RatingCorrections({ playerId, clubId }: RatingCorrectionsProps) {
  // The query is keyed by club and player and is stale at once, so mounting this again fetches
  // again.
  const { data: corrections } = useRatingCorrections(clubId, playerId)
  // While loading, after a failed first load or without corrections, the heading is left out too.
  if (!corrections?.length) return null
  return (
    <>
      <SectionHeading level={3} title="Прежние корректировки" />
      <RowList rows={corrections}>
        {({ id, reason, corrected_by, created_at, rating_before, rating_after }) => (
          <Row
            key={id}
            title={reason}
            caption={[formatDayOfYear(created_at), corrected_by].filter(Boolean).join(' · ')}
            figure={
              <>
                {formatNumber(rating_after)}{' '}
                <PointsChange points={(rating_after ?? 0) - (rating_before ?? 0)} />
              </>
            }
          />
        )}
      </RowList>
    </>
  )
}
