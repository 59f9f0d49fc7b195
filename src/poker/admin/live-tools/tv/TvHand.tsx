/*
 * Draws the middle of the broadcast from props alone and keeps no state. The board has three
 * forms: the cards once there are some, five empty places while a hand runs without any, and
 * nothing between hands.
 */
import { formatNumber } from '@/ui/text/format.ts'
import { PlayingCard } from '../../../table-kit/playing-cards/PlayingCard.tsx'
import type { LiveAction } from '../live-data.ts'
import { phaseLabel } from './phases.ts'
import { TvActionBadge } from './TvActionBadge.tsx'
import classes from './TvHand.module.css'

export interface TvHandProps {
  pot: number
  communityCards: readonly string[]
  isHandInProgress: boolean
  currentPhase: string
  /**
   * Expected with the newest first, since the list is cut from the front.
   */
  recentActions: readonly LiveAction[]
  /** Where it is played, while there are several tables. */
  tableName?: string
}

/**
 * Drawn only while the board is empty: the first card replaces all five. The prefix 'flop' also
 * sets data-flop, so the names matter beyond being keys.
 */
const PLACES = ['flop 1', 'flop 2', 'flop 3', 'turn', 'river']
const SHOWN_ACTIONS = 5

/** Pot, board and the last actions of the hand that is watched. */
export const TvHand = (props: TvHandProps) => {
  const { pot, communityCards, isHandInProgress, currentPhase, recentActions, tableName } = props
  // The pot's key is its amount, so each change mounts a new element instead of updating the old
  // one. Cards are keyed by their own name and stay mounted when the turn or river joins them.
  return (
    <section className={classes.hand}>
      <p className={classes.label}>Текущий банк</p>
      <strong key={pot} className={`display ${classes.pot}`} data-filled={pot > 0 || undefined}>
        {formatNumber(pot)}
      </strong>
      <p className={classes.phase}>
        {[tableName, isHandInProgress && phaseLabel(currentPhase)].filter(Boolean).join(' · ')}
      </p>
      <div className={classes.board}>
        {communityCards.length
          ? communityCards.map((card, index) => (
              <span key={card} style={{ animationDelay: `${index * 0.1}s` }}>
                <PlayingCard card={card} size="board" />
              </span>
            ))
          : isHandInProgress &&
            PLACES.map((place) => <i key={place} data-flop={place.startsWith('flop') || undefined} />)}
      </div>
      {recentActions.length > 0 && (
        <div className={classes.actions}>
          <p className={classes.label}>Последние действия</p>
          <ul>
            {recentActions.slice(0, SHOWN_ACTIONS).map(({ id, playerName, actionType, amount }) => (
              <li key={id}>
                <span>{playerName}</span>
                <TvActionBadge action={actionType} amount={amount} />
              </li>
            ))}
          </ul>
        </div>
      )}
    </section>
  )
}
