/*
 * Offers the buttons that change a tournament's state, chosen by the status its clock shows. They
 * act in three ways: registration is written straight to the tournament row, start and pause are
 * dispatched to the clock as events, and the end goes through useEnding. The registration button
 * looks at registration_open of the tournament passed in, while the other two depend on the
 * clock's status alone.
 */
import { Box, Button, Group } from '@mantine/core'
import { DoorClosed, DoorOpen, Flag, type LucideIcon, Pause, Play } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { confirmPlay } from '../../clock/confirm-play.ts'
import { useClock } from '../../clock/use-clock.ts'
import { type Tournament, tournamentKey } from '../../record/queries.ts'
import { isLive } from '../../record/statuses.ts'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

/**
 * A button for the next step: what it says and which clock event it sends. Resuming uses the same
 * 'start' event as the first start, only under another label.
 */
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
  // The second value drives the loading state of the end button, which covers the question to the
  // director as well as the storing.
  const [end, isEnding] = useEnding(tournament)
  const { id } = tournament
  const status = useClock(clock, ({ shown }) => shown.status)
  const isOpen = tournament.registration_open
  const entryText = isOpen ? 'Рег. открыта' : 'Рег. закрыта'
  // Undefined for a status that is not listed, such as 'completed', and then no step button is
  // rendered.
  const next = NEXT_STEP[status]

  const [openRegistration] = useWrite(
    async (registration_open: boolean) => {
      // Writes the value the button asked for instead of toggling in the backend, so repeating the
      // same call leaves the same state.
      await changedRows(backendClient.from('tournaments').update({ registration_open }).eq('id', id))
      return registration_open
    },
    {
      // Patches the single record under tournamentKey. A cached null stays null, because there is
      // nothing to spread the new flag into.
      expected: (registration_open) => [
        expectChange<Tournament | null>(
          tournamentKey(id),
          (record) => record && { ...record, registration_open },
        ),
      ],
      done: (hasOpened) => (hasOpened ? 'Регистрация открыта' : 'Регистрация закрыта'),
      failed: 'Не удалось изменить статус регистрации',
    },
  )

  // The event is sent only after confirmPlay resolves to a truthy value; otherwise the clock is
  // left alone. This component does not write the status itself.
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
          onClick={() => openRegistration(!isOpen)}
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
