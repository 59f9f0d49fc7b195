/*
 * Lets a club's staff command the selected tournament by voice. The clock is built for that
 * tournament, and the tournament as it stands with the clock, not the selected one, goes to the
 * panel and to the commands. Ending it is handled here through a write of its own; other commands
 * go to the shared handler, as does an ending while there is no tournament.
 */
import { useWrite } from '@/core/writing/use-write.ts'
import { CLUB_SCREEN } from '@/tournament/clock/screens.ts'
import { useTournamentClock, useTournamentNow } from '@/tournament/clock/use-tournament-clock.ts'
import { VoicePanel } from '@/tournament/clock/voice/panel/VoicePanel.tsx'
import { useClockVoice } from '@/tournament/clock/voice/use-clock-voice.ts'
import type { OnVoiceAction } from '@/tournament/clock/voice/use-voice-assistant.ts'
import { handleVoiceAction } from '@/tournament/director/voice-actions.ts'
import { finishClubTournament } from '@/tournament/results/actions.ts'
import type { ClubTournamentPanel } from './with-tournaments.tsx'

/** Commands to the tournament that runs. What they ask to see is on its director's screen. */
export default function VoiceTab({ selectedTournament, openTab }: ClubTournamentPanel) {
  const clock = useTournamentClock({
    tournament: selectedTournament,
    screen: CLUB_SCREEN,
    ...useClockVoice(selectedTournament?.id),
  })
  const tournament = useTournamentNow(selectedTournament, clock)
  // The answer is wrapped in an object, so that a tournament which is not over yet can be told
  // from a write that gave nothing back.
  const [finish] = useWrite(
    async (...ending: Parameters<typeof finishClubTournament>) => ({
      isOver: Boolean(await finishClubTournament(...ending)),
    }),
    {
      done: ({ isOver }) => (isOver ? '🏆 Турнир завершен' : undefined),
      failed: 'Не удалось завершить турнир',
    },
  )
  const show = () => openTab.open('tournaments', { tournament: tournament?.id })
  const act: OnVoiceAction = async (action, details) => {
    // In a club the end of a tournament also brings its results.
    if (action === 'complete_tournament' && tournament) {
      const ended = await finish(tournament, details)
      // True when the tournament is over, undefined when the write went through but did not end
      // it, false when the write gave no result.
      return ended ? ended.isOver || undefined : false
    }
    return handleVoiceAction({ clock, tournament, show }, action, details)
  }
  return <VoicePanel selectedTournament={tournament} onVoiceAction={act} />
}
