import { type BotPosition, decideBotAction } from '../../bots/bot-strategy.ts'
import { evaluateMadeHand } from '../../bots/card-strength.ts'
import type { ToldTurn } from './bot-message.ts'
import type { BotTexts } from './bot-texts.ts'

/** What a bot remembers from one message to the next. */
export interface BotMemory {
  playerName: string
  holeCards: readonly string[]
  currentBet: number
  stack: number
  position: BotPosition
  aggression: number
}

/** What a bot does with its turn, and how the log tells it. */
export function playTurn(bot: BotMemory, turn: ToldTurn, texts: BotTexts) {
  const { playerName: name, ...memory } = bot
  const { communityCards: board, isRaised, turn: number, ...inputs } = turn
  const { action, amount, reasoning, confidence } = decideBotAction(
    { ...inputs, ...memory, board, isFacingRaise: isRaised },
    Math.random,
  )
  const deed = amount ? `${action} $${amount}` : action
  return {
    message: { type: 'action' as const, actionType: action, amount: amount ?? 0, turn: number },
    line: board.length
      ? `${name} [${evaluateMadeHand(bot.holeCards, board).name}]: ${deed}${texts.confidence(confidence)}`
      : `${name}: ${deed} - ${reasoning}`,
  }
}
