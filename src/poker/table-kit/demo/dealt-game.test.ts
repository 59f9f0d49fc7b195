/*
 * Plays a stacked deck through every step of the dealt game and checks the deck, the board and the
 * winners.
 */
import { expect, it } from 'vitest'
import { createDeck } from '../../cards/deck.ts'
import { type DealtGame, NEXT_STEPS, startGame } from './dealt-game.ts'

/**
 * Collects the game at each phase, the given one first; it ends at the showdown, which has no next
 * step.
 */
const playOn = (game: DealtGame): DealtGame[] => {
  const next = NEXT_STEPS[game.phase]?.take(game)
  return next ? [game, ...playOn(next)] : [game]
}

it('deals to a showdown that all share when the board plays', () => {
  const deck = createDeck()
  const take = (id: string) =>
    deck.splice(
      deck.findIndex((card) => card.id === id),
      1,
    )
  // Low cards for everybody, then a street of broadway cards with burnt ones between.
  const hands = ['2-hearts', '3-clubs', '2-spades', '4-hearts', '3-spades', '5-hearts', '4-clubs', '6-clubs']
  // The first, fifth and seventh cards are burnt. The rest make a straight from 10 to 14 with at
  // most two of a suit, so no pair of hole cards can reach a flush.
  const board = [
    '7-clubs',
    '10-hearts',
    '11-clubs',
    '12-spades',
    '7-spades',
    '13-hearts',
    '8-clubs',
    '14-clubs',
  ]
  const game = playOn(startGame([...hands, ...board].flatMap(take).concat(deck)))
  // Eight cards are dealt to hands, then 1 + 3, 1 + 1 and 1 + 1 leave the deck; the showdown takes
  // none.
  expect(game.map(({ deck }) => deck.length)).toEqual([44, 40, 38, 36, 36])
  expect(game.at(-1)?.board.map(({ rank }) => rank)).toEqual([10, 11, 12, 13, 14])
  expect(game.at(-1)?.winners).toEqual([0, 1, 2, 3])
})
