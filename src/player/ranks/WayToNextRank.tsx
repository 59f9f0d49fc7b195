import type { PlayerStatus } from './player-statuses.ts'
import { StatusProgressBar } from './StatusProgressBar.tsx'

interface WayToNextRankProps {
  rank: PlayerStatus
  /** None for who holds the highest. */
  next: PlayerStatus | undefined
  /** Per cent. */
  progress: number
}

/** How far the next rank is, in the colour of the one that the player holds. */
export const WayToNextRank = ({ rank, next, progress }: WayToNextRankProps) => (
  <StatusProgressBar
    value={progress}
    color={rank.color}
    label={next ? `До статуса ${next.name}` : 'Высший статус'}
  />
)
