/*
 * Shows the viewer's own leaderboard row as a list of one, passing the badge, note and click
 * handler straight on to the row.
 */
import { LeaderboardRow } from '@/player/leaderboard/LeaderboardRow.tsx'
import type { RankedPlayer } from '@/player/ranked-player.ts'
import { RowList } from '@/ui/lists/RowList.tsx'

interface OwnPlaceProps {
  /**
   * Without a place the rank falls back to 0; the start pages avoid that by checking the place
   * before they render this.
   */
  own: RankedPlayer & { place?: number }
  badge?: string
  note?: string
  onClick: () => void
}

/** Where the viewer stands, below the leaders. */
export const OwnPlace = ({ own, ...words }: OwnPlaceProps) => (
  <RowList rows={[own]}>
    {(self) => <LeaderboardRow key={self.id} player={self} rank={self.place ?? 0} isCurrentUser {...words} />}
  </RowList>
)
