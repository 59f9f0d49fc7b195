/*
 * Stacks two result blocks that draw on different data: the upper one gets the entries already
 * loaded for this screen, the lower one only the tournament and its clan_id.
 */
import { Stack } from '@mantine/core'
import { ClubTournamentResults } from '../../results/club/ClubTournamentResults.tsx'
import { TournamentResultsPanel } from '../../results/panel/TournamentResultsPanel.tsx'
import type { ClubDirectorPanel } from './tabs.ts'

/** This tournament's results, and below them those of the club's others. */
export default function ResultsTab({ tournament, entries }: ClubDirectorPanel) {
  return (
    <Stack gap="xl">
      <ClubTournamentResults tournament={tournament} entries={entries} />
      <TournamentResultsPanel
        title="Все результаты"
        selectedTournament={tournament}
        clubId={tournament.clan_id}
      />
    </Stack>
  )
}
