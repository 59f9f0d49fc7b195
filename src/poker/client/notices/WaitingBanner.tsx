import type { TableState } from '../state/snapshot.ts'
import classes from './Notices.module.css'

const REQUIRED = 2

/** Why no cards are dealt. */
export function WaitingBanner({ phase, players, handId, isPaused }: TableState) {
  // The last hand's result may still be in sight.
  if (isPaused && !handId)
    return (
      <p className={classes.waiting} role="status">
        Стол на паузе. Игра продолжится, когда её запустит администратор.
      </p>
    )
  const active = players.filter(
    ({ isActive, isSittingOut, isDisconnected, stack }) =>
      isActive && !isSittingOut && !isDisconnected && stack > 0,
  ).length
  if (phase !== 'waiting' || active >= REQUIRED) return null
  const away = players.filter(({ isSittingOut }) => isSittingOut)
  return (
    <p className={classes.waiting} role="status">
      Ожидание раздачи: нужно {REQUIRED} активных игрока (сейчас {active}).
      {away.length > 0 && <small>Вне игры (Sit Out): {away.map(({ name }) => name).join(', ')}</small>}
    </p>
  )
}
