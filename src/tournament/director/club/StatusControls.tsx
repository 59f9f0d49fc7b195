import { Box, Button, Group } from '@mantine/core'
import { DoorClosed, DoorOpen, Flag, type LucideIcon, Pause, Play } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { confirmPlay } from '../../clock/confirm-play.ts'
import { useClock } from '../../clock/use-clock.ts'
import { isLive } from '../../record/statuses.ts'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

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

/** What can be done to the tournament itself: its registration, its next step and its end. */
export function StatusControls({ tournament, clock }: Pick<ClubDirectorPanel, 'tournament' | 'clock'>) {
  const [end, isEnding] = useEnding(tournament)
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
    if (await confirmPlay(clock, tournament)) clock.dispatch({ type: event })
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
