/*
 * Passes the panel's selected tournament and club to RatingManagement and keeps no state of its
 * own.
 */
import { RatingManagement } from '@/tournament/results/ratings/hub/RatingManagement.tsx'
import type { ClubTournamentPanel } from '../with-tournaments.tsx'

const RatingsTab = ({ selectedTournament, clubId }: ClubTournamentPanel) => (
  <RatingManagement selectedTournament={selectedTournament} clubId={clubId} />
)

export default RatingsTab
