import { RatingManagement } from '@/tournament/results/ratings/hub/RatingManagement.tsx'
import type { ClubTournamentsPanel } from '../with-tournaments.tsx'

const RatingsTab = ({ selectedTournament, clubId }: ClubTournamentsPanel) => (
  <RatingManagement selectedTournament={selectedTournament} clubId={clubId} />
)

export default RatingsTab
