/*
 * Explains in one line why a waiting table deals no cards. A halt named by the server takes
 * precedence and may bring a countdown; otherwise the line tells how many active players there are
 * and who is sitting out.
 */
import { useNow } from '@/core/device/use-now.ts'
import { formatDuration } from '@/ui/text/format.ts'
import type { Halt, Snapshot } from '../../protocol.ts'
import classes from './Notices.module.css'

const REQUIRED = 2

/**
 * Typed as a full record, so a reason added to the protocol fails to compile until it has its
 * sentence here.
 */
const REASONS: Record<Halt['reason'], string> = {
  paused: 'Стол на паузе. Игра продолжится, когда её запустит администратор.',
  hand_for_hand: 'Рука в руку: ждём, пока доиграют другие столы.',
  break: 'Перерыв на всех столах.',
  start: 'Скоро начнём.',
  rebuy: 'Ждём, купит ли соперник новые фишки.',
}

interface WaitingBannerProps {
  state: Snapshot
  isTournament: boolean
}

/** Why no cards are dealt, and for how long. */
export function WaitingBanner({ state, isTournament }: WaitingBannerProps) {
  const { phase, players, playersNeeded, halt } = state
  // A tournament's table without players is not waiting: the tournament is over, or goes on at other tables.
  const isOver = isTournament && !players.length
  // Beyond this point there is a halt or a shortage of players. With one player needed, the text
  // below counts 2 - 1 = 1 active now.
  if (phase !== 'waiting' || isOver || !(halt || playersNeeded)) return null
  const away = halt ? [] : players.filter(({ status }) => status === 'sitting_out')
  return (
    <p className={classes.waiting} role="status">
      {halt
        ? REASONS[halt.reason]
        : `Ожидание раздачи: нужно ${REQUIRED} активных игрока (сейчас ${REQUIRED - playersNeeded}).`}
      {halt?.until && <TimeLeft {...halt} until={halt.until} />}
      {away.length > 0 && <small>Вне игры (Sit Out): {away.map(({ name }) => name).join(', ')}</small>}
    </p>
  )
}

function TimeLeft({ reason, until }: Halt & { until: number }) {
  // The clock is read here so that its ticks redraw the countdown and not the whole banner. Once
  // the time is up the countdown disappears, while the reason stays.
  const seconds = Math.ceil((until - useNow('second')) / 1000)
  return (
    seconds > 0 && (
      <b className="figures" role="timer">
        {reason === 'rebuy' ? 'Не дольше' : 'Раздача через'} {formatDuration(seconds)}
      </b>
    )
  )
}
