import { Box, Button, Group } from '@mantine/core'
import { DoorClosed, DoorOpen, Flag, type LucideIcon, Pause, Play } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { statusInHall } from '../../clock/clock.ts'
import type { ClockEvent } from '../../clock/engine.ts'
import { TournamentOverview } from '../../clock/TournamentOverview.tsx'
import { useClock } from '../../clock/use-clock.ts'
import { confirmStart } from '../../record/confirm-start.ts'
import { isLive } from '../../record/statuses.ts'
import { finishClubTournament } from '../../results/actions.ts'
import { SeatingPlayersPanel } from '../../seating/board/SeatingPlayersPanel.tsx'
import { confirmEnd } from '../../seating/confirm-end.tsx'
import type { ClubDirectorPanel } from './tabs.ts'

/** The tournament live, with everything that starts, stops and ends it. */
export default function TournamentMainView({ tournament, registrations, clock }: ClubDirectorPanel) {
  return (
    <TournamentOverview
      clock={clock}
      tournament={tournament}
      registrations={registrations}
      showsFreezeout
      isNamedAbove
      statusControls={<StatusControls tournament={tournament} registrations={registrations} clock={clock} />}
    >
      <SeatingPlayersPanel tournament={tournament} registrations={registrations} />
    </TournamentOverview>
  )
}

interface StatusStep {
  event: Extract<ClockEvent['type'], 'startTournament' | 'pauseTournament' | 'resumeTournament'>
  label: string
  icon: LucideIcon
}

const START: StatusStep = { event: 'startTournament', label: 'Начать', icon: Play }
const NEXT_STEP: Record<string, StatusStep> = {
  scheduled: START,
  upcoming: START,
  registration: START,
  running: { event: 'pauseTournament', label: 'Пауза', icon: Pause },
  paused: { event: 'resumeTournament', label: 'Продолжить', icon: Play },
}

function StatusControls({ tournament, registrations, clock }: Omit<ClubDirectorPanel, 'openTab'>) {
  const { id } = tournament
  const status = useClock(clock, ({ shown }) => statusInHall(shown))
  const isOpen = tournament.registration_open
  const entryText = isOpen ? 'Рег. открыта' : 'Рег. закрыта'
  const next = NEXT_STEP[status]

  const [toggleRegistration, isToggling] = useWrite(
    async () => {
      const change = { registration_open: !isOpen }
      await changedRows(backendClient.from('tournaments').update(change).eq('id', id).select('id'))
    },
    {
      done: isOpen ? 'Регистрация закрыта' : 'Регистрация открыта',
      failed: 'Не удалось изменить статус регистрации',
    },
  )
  const [finish, isFinishing] = useWrite(() => finishClubTournament(tournament), {
    done: ['Турнир завершён!', 'Рейтинги обновлены, лидерборд пересчитан, результаты опубликованы'],
    failed: 'Не удалось завершить турнир',
  })
  const take = async ({ event }: StatusStep) => {
    if (await confirmStart(tournament)) clock.dispatch({ type: event })
  }
  const askToFinish = async () => {
    if (await confirmEnd(tournament, registrations)) finish()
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
          variant={next.event === 'pauseTournament' ? 'default' : 'filled'}
          leftSection={<next.icon size={18} />}
          onClick={() => take(next)}
        >
          {next.label}
        </Button>
      )}
      {isLive(status) && (
        <Button
          variant="light"
          color="danger"
          leftSection={<Flag size={18} />}
          loading={isFinishing}
          onClick={askToFinish}
        >
          Завершить
        </Button>
      )}
    </Group>
  )
}
