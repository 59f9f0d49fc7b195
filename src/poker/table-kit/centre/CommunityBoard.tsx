/*
 * Draws one or two boards of five slots each and marks the cards that belong to a winning hand.
 * For each board markerOf first looks for a winner whose best cards fit it, then returns a
 * function that gives the mark of a single card. The first board shows only as many cards as the
 * phase allows, even if more are already there.
 */
import { memo } from 'react'
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import type { Phase, TableState } from '../table-state.ts'
import classes from './Centre.module.css'

interface CommunityBoardProps extends Pick<TableState, 'showdownPlayers' | 'winners'> {
  cards: readonly string[]
  /** Below it, while there is one. */
  secondCards?: readonly string[]
  phase: Phase
  useFourColor: boolean
}

const SLOTS = [0, 1, 2, 3, 4]
/**
 * On the flop slots 0 to 2 are filled; slots 3 and 4 are still rendered, but empty.
 */
const SHOWN: Record<Phase, number> = { waiting: 0, preflop: 0, flop: 3, turn: 4, river: 5, showdown: 5 }

/** How the cards of a board lie there at the end: of two boards each shines for whoever has won it. */
function markerOf(board: readonly string[], { showdownPlayers, winners, phase }: CommunityBoardProps) {
  // A winner belongs to this board if each of his best cards lies on it or in his own hand. One
  // best card from the other board rules him out here. A missing list passes this test as an empty
  // one, and the check for length below then leaves the board unmarked.
  const best = showdownPlayers?.find(
    ({ playerId, holeCards, bestCards = [] }) =>
      winners?.some((one) => one.playerId === playerId) &&
      bestCards.every((card) => board.includes(card) || holeCards.includes(card)),
  )?.bestCards
  // Cards outside the best hand are dimmed only at showdown; in other phases they stay plain while
  // the winning ones are marked.
  return (card: string) => {
    if (!best?.length) return undefined
    if (best.includes(card)) return 'winning'
    return phase === 'showdown' ? 'dimmed' : undefined
  }
}

export const CommunityBoard = memo(function CommunityBoard(props: CommunityBoardProps) {
  const { cards, secondCards = [], phase, useFourColor } = props
  const markOf = markerOf(cards, props)
  const markSecond = markerOf(secondCards, props)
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
                <PlayingCard
                  card={secondCards[slot]}
                  size="board"
                  mark={markSecond(secondCards[slot])}
                  useFourColor={useFourColor}
                />
              )}
            </span>
          ))}
        </div>
      )}
    </>
  )
})
