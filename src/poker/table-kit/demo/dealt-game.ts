import { createDeck, type DeckCard, dealCards, dealHands, shuffleDeck } from '../../cards/deck.ts'
import { evaluateBestHand, findWinners, type HandEvaluation } from '../../cards/describe-hand.ts'

const PLAYERS = 4

type DealtPhase = 'preflop' | 'flop' | 'turn' | 'river' | 'showdown'

/** Four players who stay to the end, whatever they hold. */
export interface DealtGame {
  phase: DealtPhase
  /** What is left of it. */
  deck: readonly DeckCard[]
  board: readonly DeckCard[]
  hands: readonly (readonly DeckCard[])[]
  /** What each has, once all cards are shown. */
  evaluations: readonly HandEvaluation[]
  winners: readonly number[]
}

export function startGame(deck: readonly DeckCard[] = shuffleDeck(createDeck())): DealtGame {
  const { playerHands, remainingDeck } = dealHands(deck, PLAYERS, 2)
  return {
    phase: 'preflop',
    deck: remainingDeck,
    board: [],
    hands: playerHands,
    evaluations: [],
    winners: [],
  }
}

/** One card is burnt before each street. */
function openCards(game: DealtGame, phase: DealtPhase, count: number): DealtGame {
  const { dealtCards, remainingDeck } = dealCards(game.deck.slice(1), count)
  return { ...game, phase, deck: remainingDeck, board: [...game.board, ...dealtCards] }
}

function showCards(game: DealtGame): DealtGame {
  const evaluations = game.hands.map((hand) => evaluateBestHand([...hand, ...game.board]))
  return { ...game, phase: 'showdown', evaluations, winners: findWinners(evaluations) }
}

/** What comes next, as its button says it; nothing after the showdown. */
export const NEXT_STEPS: Partial<
  Record<DealtPhase, { label: string; take: (game: DealtGame) => DealtGame }>
> = {
  preflop: { label: 'Флоп', take: (game) => openCards(game, 'flop', 3) },
  flop: { label: 'Тёрн', take: (game) => openCards(game, 'turn', 1) },
  turn: { label: 'Ривер', take: (game) => openCards(game, 'river', 1) },
  river: { label: 'Вскрытие', take: showCards },
}
