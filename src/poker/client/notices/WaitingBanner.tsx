import type { Snapshot } from '../../protocol.ts'
import classes from './Notices.module.css'

const REQUIRED = 2

/** Why no cards are dealt. */
export function WaitingBanner({ phase, players, playersNeeded, handId, isPaused }: Snapshot) {
  // The last hand's result may still be in sight.
  if (isPaused && !handId)
    return (
      <p className={classes.waiting} role="status">
        Стол на паузе. Игра продолжится, когда её запустит администратор.
      </p>
    )
  if (phase !== 'waiting' || !playersNeeded) return null
  const away = players.filter(({ status }) => status === 'sitting_out')
  return (
    <p className={classes.waiting} role="status">
      Ожидание раздачи: нужно {REQUIRED} активных игрока (сейчас {REQUIRED - playersNeeded}).
      {away.length > 0 && <small>Вне игры (Sit Out): {away.map(({ name }) => name).join(', ')}</small>}
    </p>
  )
}
