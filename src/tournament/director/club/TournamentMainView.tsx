import { Box, Button, Group, Stack } from '@mantine/core'
import { DoorClosed, DoorOpen, Flag, type LucideIcon, Pause, Play } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { TournamentOverview } from '../../clock/display/TournamentOverview.tsx'
import { useClock } from '../../clock/use-clock.ts'
import { confirmStart } from '../../record/confirm-start.ts'
import { isFinished, isLive } from '../../record/statuses.ts'
import { SeatingPlayersPanel } from '../../seating/board/SeatingPlayersPanel.tsx'
import type { Ending } from '../../seating/board/use-seating-board.ts'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

/** The tournament live, with what opens its registration and ends it. */
export default function TournamentMainView(panel: ClubDirectorPanel) {
  const { tournament, entries, clock, openTab } = panel
  const isOver = isFinished(tournament.status)
  const ending = useEnding(panel)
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
      {isOver && players}
      <TournamentOverview
        clock={clock}
        tournament={tournament}
        registrations={entries}
        showsFreezeout
        isNamedAbove
        statusControls={<StatusControls tournament={tournament} clock={clock} ending={ending} />}
      >
        {!isOver && players}
      </TournamentOverview>
    </Stack>
  )
}

interface StatusStep {
  event: 'start' | 'pauseTournament'
  label: string
  icon: LucideIcon
}

const START: StatusStep = { event: 'start', label: 'Начать', icon: Play }
/** What comes next in a tournament's life. Its clock goes along; stopped by itself, it leaves the tournament as it is. */
const NEXT_STEP: Record<string, StatusStep | undefined> = {
  scheduled: START,
  upcoming: START,
  registration: START,
  running: { event: 'pauseTournament', label: 'Пауза', icon: Pause },
  active: { event: 'pauseTournament', label: 'Пауза', icon: Pause },
  paused: { event: 'start', label: 'Продолжить', icon: Play },
}

interface StatusControlsProps extends Pick<ClubDirectorPanel, 'tournament' | 'clock'> {
  ending: Ending
}

function StatusControls({ tournament, clock, ending: [end, isEnding] }: StatusControlsProps) {
  const { id } = tournament
  const status = useClock(clock, ({ shown }) => shown.status)
  const isOpen = tournament.registration_open
  const entryText = isOpen ? 'Рег. открыта' : 'Рег. закрыта'
  const next = NEXT_STEP[status]

  const [toggleRegistration, isToggling] = useWrite(
    async () => {
      const change = { registration_open: !isOpen }
      await changedRows(backendClient.from('tournaments').update(change).eq('id', id))
    },
    {
      done: isOpen ? 'Регистрация закрыта' : 'Регистрация открыта',
      failed: 'Не удалось изменить статус регистрации',
    },
  )

  const takeStep = async ({ event }: StatusStep) => {
    if (await confirmStart(tournament)) clock.dispatch({ type: event })
  }

  return (
    <Group gap="sm">
      {(isLive(status) || status === 'registration') && (
        <Button
          variant="light"
          color={isOpen ? 'live' : 'danger'}
          title={isOpen ? 'Закрыть регистрацию' : 'Открыть регистрацию'}
          aria-label={entryText}
          loading={isToggling}
          onClick={toggleRegistration}
        >
          {isOpen ? <DoorOpen size={18} /> : <DoorClosed size={18} />}
          <Box component="span" visibleFrom="xs" ml="sm">
            {entryText}
          </Box>
        </Button>
      )}
      {next && (
        <Button
          variant={next.event === 'start' ? 'light' : 'default'}
          leftSection={<next.icon size={18} />}
          onClick={() => takeStep(next)}
        >
          {next.label}
        </Button>
      )}
      {isLive(status) && (
        <Button
          variant="light"
          color="danger"
          leftSection={<Flag size={18} />}
          loading={isEnding}
          onClick={end}
        >
          Завершить
        </Button>
      )}
    </Group>
  )
}
