import { getSeatText } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

interface LiveTournamentBannerProps {
  registration: PlayerEntry
  action: string
  onOpen: (registration: PlayerEntry) => void
}

/** The player sits at a table right now: nothing on the page is more urgent than where, and the way there. */
export const LiveTournamentBanner = ({ registration, action, onOpen }: LiveTournamentBannerProps) => (
  <Card
    tone="live"
    title={
      <>
        <LiveDot /> Турнир идёт!
      </>
    }
    caption={[registration.tournament.name, getSeatText(registration)].map(
      (fact) => fact && <span key={fact}>{fact}</span>,
    )}
    actions={<strong>{action}</strong>}
    onClick={() => onOpen(registration)}
  />
)
