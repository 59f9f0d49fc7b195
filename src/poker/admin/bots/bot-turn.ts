import type { BotMessage } from '../../protocol.ts'
import { type BotPosition, decideBotAction, evaluateMadeHand } from '../../table-kit/bot-strategy.ts'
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

export type BotTurn = Extract<BotMessage, { type: 'turn_update' }>['data']

/** What a bot does with its turn, and how the log tells it. */
export function playTurn(bot: BotMemory, turn: BotTurn, texts: BotTexts) {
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
