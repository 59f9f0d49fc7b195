import { Card } from '@/ui/Card.tsx'
import { LiveDot } from '@/ui/LiveDot.tsx'

interface LiveTournamentBannerProps {
  name: string
  action: string
  onOpen: () => void
}

/** The player sits at a table right now: nothing on the page is more urgent than the way there. */
export const LiveTournamentBanner = ({ name, action, onOpen }: LiveTournamentBannerProps) => (
  <Card
    tone="live"
    title={
      <>
        <LiveDot /> Турнир идёт!
      </>
    }
    caption={name}
    actions={<strong>{action}</strong>}
    onClick={onOpen}
  />
)
