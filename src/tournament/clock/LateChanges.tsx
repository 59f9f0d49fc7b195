/*
 * Puts two versions of one clock side by side in a dialog and sends the person's choice back to
 * that clock. Whether the dialog is open, and both rows in it, are read from the clock's state
 * through `useClock`; nothing is kept here. A button merely dispatches an action, and the dialog
 * goes once the state has left 'asking'.
 */
import { Button, Group, Modal } from '@mantine/core'
import { backendNow } from '@/core/backend-time.ts'
import { type ClockRow, isRunning, secondsLeft } from './clock.ts'
import type { ClockState } from './clock-state.ts'
import classes from './LateChanges.module.css'
import { clockText } from './levels.ts'
import type { RunningClock } from './tournament-clock.ts'
import { useClock } from './use-clock.ts'

/**
 * Somebody has changed the clock without a connection, and the others may have played on. Now that it is back
 * he says whose clock is right; until then neither overwrites the other.
 */
export function LateChanges({ clock }: { clock: RunningClock }) {
  // With Escape, outside clicks and the close button off and `onClose` empty, the two buttons are
  // the ways to answer here.
  const isAsking = useClock(clock, ({ lateChanges }) => lateChanges === 'asking')
  return (
    <Modal
      opened={isAsking}
      onClose={() => {}}
      withCloseButton={false}
      closeOnClickOutside={false}
      closeOnEscape={false}
      centered
      title="Связь вернулась. Какие часы верны?"
    >
      <p>Пока её не было, часы на этом устройстве изменили. В зале этого не видели.</p>
      <dl className={classes.clocks}>
        <ClockLine clock={clock} name="На этом устройстве" of={({ shown }) => shown} />
        <ClockLine clock={clock} name="В зале" of={({ stored }) => stored} />
      </dl>
      <Group grow mt="md">
        <Button variant="default" onClick={() => clock.dispatch({ type: 'dropLateChanges' })}>
          Часы зала
        </Button>
        <Button onClick={() => clock.dispatch({ type: 'applyLateChanges' })}>Мои часы</Button>
      </Group>
    </Modal>
  )
}

interface ClockLineProps {
  clock: RunningClock
  name: string
  /**
   * Picks the row to show out of the state: `shown` for this device, `stored` for the hall.
   */
  of: (state: ClockState) => ClockRow
}

function ClockLine({ clock, name, of }: ClockLineProps) {
  const row = useClock(clock, of)
  // Both lines count against `backendNow()`, so their times can be compared.
  const seconds = useClock(clock, (state) => secondsLeft(of(state), backendNow(), clock.screen.defaultLength))
  return (
    <div>
      <dt>{name}</dt>
      <dd>
        <strong className="display">{clockText(seconds)}</strong>
        Уровень {row.current_level ?? 1} · {isRunning(row) ? 'часы идут' : 'часы стоят'}
      </dd>
    </div>
  )
}
