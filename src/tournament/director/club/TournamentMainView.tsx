import { Box, Button, Group, Stack } from '@mantine/core'
import { DoorClosed, DoorOpen, Flag } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { statusInHall } from '../../clock/clock.ts'
import { TournamentOverview } from '../../clock/display/TournamentOverview.tsx'
import { useClock } from '../../clock/use-clock.ts'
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

interface StatusControlsProps extends Pick<ClubDirectorPanel, 'tournament' | 'clock'> {
  ending: Ending
}

function StatusControls({ tournament, clock, ending: [end, isEnding] }: StatusControlsProps) {
  const { id } = tournament
  const status = useClock(clock, ({ shown }) => statusInHall(shown))
  const isOpen = tournament.registration_open
  const entryText = isOpen ? 'Рег. открыта' : 'Рег. закрыта'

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
