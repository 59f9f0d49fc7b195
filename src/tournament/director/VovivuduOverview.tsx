/*
 * Runs the selected tournament: the clock display on the outside, player management within it, and
 * a button that ends the tournament among the status controls. Entries are loaded once and used in
 * both places. An elimination is spoken aloud, and the last player gets a further announcement.
 * The end button watches the clock and disappears when the shown status is over.
 */
import { Box, Button } from '@mantine/core'
import { Flag } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { LAST_PLAYER_TEXT } from '../clock/announcements.ts'
import { TournamentOverview } from '../clock/display/TournamentOverview.tsx'
import type { RunningClock } from '../clock/engine/tournament-clock.ts'
import { useClock } from '../clock/use-clock.ts'
import { useVoiceAnnouncements } from '../clock/voice/use-voice-announcements.ts'
import { withEntryChips } from '../record/fields.ts'
import type { Tournament } from '../record/queries.ts'
import { isOver } from '../record/statuses.ts'
import { calculatesAtOnce } from '../results/ratings/hub/automation.ts'
import { PlayerManagement } from '../seating/panels/PlayerManagement.tsx'
import { useEntries } from '../seating/queries.ts'
import { useCompletion } from './actions.ts'

interface VovivuduOverviewProps {
  clock: RunningClock
  tournament: Tournament
}

/** The selected tournament as the director runs it. */
export function VovivuduOverview({ clock, tournament }: VovivuduOverviewProps) {
  // The display takes the data at once, even while undefined, so the clock does not wait for
  // entries; player management waits in QueryState.
  const query = useEntries(tournament.id)
  const { announcePlayerElimination, playAnnouncement } = useVoiceAnnouncements()
  return (
    <TournamentOverview
      clock={clock}
      tournament={tournament}
      registrations={query.data}
      statusControls={<CompleteButton clock={clock} tournament={tournament} />}
    >
      <QueryState query={query} failed="Не удалось загрузить участников">
        {(entries) => (
          <PlayerManagement
            tournament={withEntryChips(tournament)}
            entries={entries}
            onEliminated={async (name, place, remaining) => {
              // Awaited so that the closing announcement is not started before this one has
              // settled.
              await announcePlayerElimination(name, place)
              // With 2 players remaining nothing is added; with 1, or 0 after a joint elimination,
              // the last-player text follows.
              if (remaining <= 1) await playAnnouncement(LAST_PLAYER_TEXT)
            }}
          />
        )}
      </QueryState>
    </TournamentOverview>
  )
}

function CompleteButton({ clock, tournament }: VovivuduOverviewProps) {
  // The second value disables the button while completion is under way, which keeps a second click
  // from starting it again.
  const [complete, isCompleting] = useCompletion(tournament.id)
  // Judged by the status the clock shows, not by the tournament prop.
  const canEnd = useClock(clock, ({ shown }) => !isOver(shown.status))
  // Comes after both hooks, whose order must not change between renders.
  if (!canEnd) return null
  // The text depends on a setting read at the click, so a change made since the last render is
  // respected.
  const handleCompleteTournament = () =>
    complete(
      calculatesAtOnce()
        ? 'Результаты и рейтинги посчитаются сразу.'
        : 'Рейтинги считаются на вкладке «Завершение» ниже.',
    )
  // Below the xs breakpoint just the flag is visible, so the aria-label carries the button's name.
  return (
    <Button
      variant="light"
      color="danger"
      aria-label="Завершить"
      disabled={isCompleting}
      onClick={handleCompleteTournament}
    >
      <Flag size={18} />
      <Box component="span" visibleFrom="xs" ml="sm">
        Завершить
      </Box>
    </Button>
  )
}
