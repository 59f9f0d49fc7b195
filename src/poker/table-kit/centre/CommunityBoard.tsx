import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import type { Phase } from '../table-state.ts'
import classes from './Centre.module.css'

interface CommunityBoardProps {
  cards: readonly string[]
  /** Below it, while there is one. */
  secondCards?: readonly string[]
  phase: Phase
  /** The cards of the hand that won. */
  bestCards?: readonly string[]
  useFourColor: boolean
}

const SLOTS = [0, 1, 2, 3, 4]
const SHOWN: Record<Phase, number> = { waiting: 0, preflop: 0, flop: 3, turn: 4, river: 5, showdown: 5 }

export const CommunityBoard = memo(function CommunityBoard(props: CommunityBoardProps) {
  const { cards, secondCards = [], phase, bestCards = [], useFourColor } = props
  const markOf = (card: string) => {
    if (bestCards.includes(card)) return 'winning'
    return phase === 'showdown' && bestCards.length ? 'dimmed' : undefined
  }
  return (
    <>
      <div className={classes.board}>
        {SLOTS.map((slot) => (
          <span key={slot} className={classes.slot}>
            {slot < SHOWN[phase] && cards[slot] && (
              <span key={cards[slot]} data-board={slot}>
                <PlayingCard
                  card={cards[slot]}
                  size="board"
                  mark={markOf(cards[slot])}
                  useFourColor={useFourColor}
                />
              </span>
            )}
          </span>
        ))}
      </div>
      {secondCards.length > 0 && (
        <div className={classes.board} data-second>
          {SLOTS.map((slot) => (
            <span key={slot} className={classes.slot}>
              {secondCards[slot] && (
                <PlayingCard card={secondCards[slot]} size="board" useFourColor={useFourColor} />
              )}
            </span>
          ))}
        </div>
      )}
    </>
  )
})
