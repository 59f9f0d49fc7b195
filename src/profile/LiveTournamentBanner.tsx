import { getSeatText } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

interface LiveTournamentBannerProps {
  entry: PlayerEntry
  /** Whose it is, where that isn't plain. */
  club: string | undefined
  action: string
  onOpen: (entry: PlayerEntry) => void
}

/** The player sits at a table right now: nothing on the page is more urgent than where, and the way there. */
export const LiveTournamentBanner = ({ entry, club, action, onOpen }: LiveTournamentBannerProps) => (
  <Card
    tone="live"
    title={
      <>
        <LiveDot /> Турнир идёт!
      </>
    }
    caption={[entry.tournament.name, getSeatText(entry), club].map(
      (fact) => fact && <span key={fact}>{fact}</span>,
    )}
    actions={<strong>{action}</strong>}
    onClick={() => onOpen(entry)}
  />
)
