import { RatingManagement } from '@/tournament/results/ratings/hub/RatingManagement.tsx'
import type { ClubTournamentsPanel } from '../with-tournaments.tsx'

const RatingsTab = ({ selectedTournament, clanId }: ClubTournamentsPanel) => (
  <RatingManagement selectedTournament={selectedTournament} clanId={clanId} />
)

export default RatingsTab
