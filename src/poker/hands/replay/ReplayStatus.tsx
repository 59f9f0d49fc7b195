/*
 * Picks one of three sentences from the state of the replay: the winners, the hint before the
 * first action, or the action just played.
 */
import { formatNumber } from '@/ui/text/format.ts'
import type { HandHistoryItem } from '../hand-record.ts'
import { nameIn } from '../hand-results.ts'
import { readHandAction } from '../words.ts'
import classes from './HandReplayer.module.css'
import type { ReplayState } from './replay.ts'

/** In words, what has just happened. */
export function ReplayStatus({ hand, table, lastAction }: ReplayState & { hand: HandHistoryItem }) {
  const { winners } = table
  // Has to come first: the final state has no last action either, and would otherwise show the
  // hint about the blinds.
  if (winners)
    return (
      <p className={classes.status}>
        {winners
          .map(({ playerId, amount }) => `${nameIn(hand, playerId)} +${formatNumber(amount)}`)
          .join(' · ')}
      </p>
    )
  if (!lastAction)
    return <p className={classes.status}>Блайнды поставлены. Нажмите Play для воспроизведения...</p>
  // The amount is his total on this street, not what he added: a raise to 300 over a blind of 100
  // reads 300.
  const { name, colour, amount } = readHandAction(lastAction)
  const player = hand.players.find(({ seatNumber }) => seatNumber === lastAction.seatNumber)
  return (
    <p className={classes.status}>
      {nameIn(hand, player?.playerId)}
      <b style={{ background: colour }}>
        {name.toUpperCase()} {amount > 0 && formatNumber(amount)}
      </b>
    </p>
  )
}
