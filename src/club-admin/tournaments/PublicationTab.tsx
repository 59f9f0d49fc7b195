import { comparePlay } from '@/tournament/record/play-order.ts'
import { TournamentPublicationManager } from '@/tournament/results/publication/TournamentPublicationManager.tsx'
import type { ClubTournamentsPanel } from '../with-tournaments.tsx'

const PublicationTab = ({ tournaments, clubId }: ClubTournamentsPanel) => (
  <TournamentPublicationManager tournaments={tournaments.toSorted(comparePlay())} clubId={clubId} />
)

export default PublicationTab
