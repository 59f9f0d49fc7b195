/*
 * Draws a tournament as a compact row: price, timing and field in the caption, prizes as the
 * figure, and the player's step at the end. A press opens the details through the address, as on
 * the featured card.
 */
import { Trophy } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { findStartDelay, formatField, formatLevel, formatPrice, formatStart } from '../../facts.ts'
import { isInPlay } from '../../online-entry.ts'
import { formatPrizes } from '../../prizes.ts'
import type { ListedTournament } from '../../queries.ts'
import { SatelliteActionButton } from './SatelliteActionButton.tsx'
import { useOpenTournament } from './TournamentInAddress.tsx'
import type { SatelliteSteps } from './use-satellites.ts'

interface SatelliteListCardProps {
  tournament: ListedTournament
  steps: SatelliteSteps
}

/** One of the others, in a row; a press opens all about it. */
export function SatelliteListCard({ tournament, steps }: SatelliteListCardProps) {
  const isLive = isInPlay(tournament.status)
  const details = useOpenTournament()
  // One reading of the clock serves both the delay and the start, so they can't disagree.
  const now = useNow()
  // There may be no delay to report, hence the empty array to destructure. Only the reason is
  // taken; what happens next is left to the details.
  const [wait] = findStartDelay(tournament, now) ?? []
  // The middle of the caption shows the level during play, otherwise the reason for a delay, and
  // the planned start only if there is none.
  return (
    <Row
      leading={isLive ? <LiveDot /> : <Trophy size={20} aria-hidden />}
      title={tournament.name}
      onClick={() => details.open(tournament.id)}
      caption={[
        formatPrice(tournament),
        isLive ? formatLevel(tournament) : (wait ?? formatStart(tournament, now)),
        formatField(tournament),
      ].join(' · ')}
      figure={formatPrizes(tournament, tournament.entry_count)}
      hasLongActions
      actions={<SatelliteActionButton tournament={tournament} steps={steps} />}
    />
  )
}
