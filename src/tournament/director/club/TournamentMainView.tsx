import { Stack } from '@mantine/core'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { TournamentOverview } from '../../clock/display/TournamentOverview.tsx'
import { isFinished } from '../../record/statuses.ts'
import { SeatingPlayersPanel } from '../../seating/board/SeatingPlayersPanel.tsx'
import { useEndInView } from '../../seating/ending/use-end-in-view.ts'
import { StatusControls } from './StatusControls.tsx'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

/** The tournament live, with what opens its registration and ends it; where there is room that stands beside its name. */
export default function TournamentMainView(panel: ClubDirectorPanel) {
  const { tournament, entries, clock, openTab } = panel
  const isOver = isFinished(tournament.status)
  const ending = useEnding(tournament)
  const results = useEndInView(isOver)
  const isWide = useScreen('desktop')
  const players = (
    <SeatingPlayersPanel
      tournament={tournament}
      entries={entries}
      ending={ending}
      onOpenPlayers={() => openTab.open('players')}
    />
  )
  return (
    <Stack gap="xl">
      {/* Who has won is then of more interest than the clock. */}
      {isOver && <div {...results}>{players}</div>}
      <TournamentOverview
        clock={clock}
        tournament={tournament}
        registrations={entries}
        showsFreezeout
        isNamedAbove
        statusControls={!isWide && <StatusControls {...panel} />}
      >
        {!isOver && players}
      </TournamentOverview>
    </Stack>
  )
}
