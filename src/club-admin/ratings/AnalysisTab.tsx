/*
 * Stacks the analysis of the selected tournament above the management of ratings. The analysis
 * gets just an id, which is undefined while nothing is selected; the ratings get the whole
 * tournament.
 */
import { Stack } from '@mantine/core'
import { AnalysisPanel } from '@/tournament/results/analysis/AnalysisPanel.tsx'
import { RatingsManagement } from '@/tournament/results/ratings/RatingsManagement.tsx'
import type { ClubTournamentPanel } from '../with-tournaments.tsx'

const AnalysisTab = ({ selectedTournament, clubId }: ClubTournamentPanel) => (
  <Stack gap="xl">
    <AnalysisPanel tournamentId={selectedTournament?.id} clubId={clubId} />
    <RatingsManagement selectedTournament={selectedTournament} clubId={clubId} />
  </Stack>
)

export default AnalysisTab
