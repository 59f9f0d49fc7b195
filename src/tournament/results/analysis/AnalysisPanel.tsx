import { SimpleGrid, Stack } from '@mantine/core'
import { PrizeStructure } from '../../structures/prizes/PrizeStructure.tsx'
import { RecalculateRatings } from './RecalculateRatings.tsx'
import { TournamentAnalysis } from './TournamentAnalysis.tsx'

interface AnalysisPanelProps {
  /** Its prizes are shown and can be changed. */
  tournamentId: string | undefined
  /** Counts this club's tournaments only. */
  clubId?: string
}

/** What a tournament's places bring, and the prizes that it follows from. */
export function AnalysisPanel({ tournamentId, clubId }: AnalysisPanelProps) {
  return (
    <Stack gap="xl">
      <SimpleGrid minColWidth="22rem" autoFlow="auto-fit" spacing="xl">
        {tournamentId && <PrizeStructure tournamentId={tournamentId} mode="analysis" />}
        <div>
          <RecalculateRatings clubId={clubId} />
        </div>
      </SimpleGrid>
      <TournamentAnalysis clubId={clubId} />
    </Stack>
  )
}
