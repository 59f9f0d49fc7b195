import { Button, Portal } from '@mantine/core'
import { useNow } from '@/core/device/use-now.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'
import classes from './Notices.module.css'

/** Tells a player that it is his turn while a dialog or panel covers the table. */
export function TurnCall({ turn, onReturn }: { turn: Turn; onReturn: () => void }) {
  const seconds = Math.max(0, Math.ceil((turn.endsAt - useNow('second')) / 1000))
  return (
    <Portal>
      <div className={classes.call} role="alert">
        <span>
          Ваш ход <b className="figures">{seconds}</b>
        </span>
        <Button size="sm" onClick={onReturn}>
          К столу
        </Button>
      </div>
    </Portal>
  )
}
