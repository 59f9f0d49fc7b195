import { VisuallyHidden } from '@mantine/core'
import { useMemo } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { maskBotNameById } from '../../bots/nicknames.ts'
import { readHandAction } from '../../hands/words.ts'
import { nameCard, readCard } from '../../table-kit/playing-cards/card-face.ts'
import type { Move } from '../state/table-view.ts'
import type { GameServerTable } from '../use-game-table.ts'

function describe({ action, amount }: Move): string {
  if (action === 'win') return `выигрывает ${formatNumber(amount)}`
  const read = readHandAction({ actionType: action, amount })
  return read.amount ? `${read.name} ${formatNumber(read.amount)}` : read.name
}

/** What each street begins with, by the number of cards that lay there before. */
const STREETS: Record<number, string> = { 0: 'Флоп: ', 3: 'Тёрн: ', 4: 'Ривер: ' }

/** The game for screen readers, which read whatever is added here: each thing once. */
export function SpokenMoves({ game }: { game: GameServerTable }) {
  const { spokenMoves, tableState, myPlayer } = game
  const nameOf = (id: string) => {
    const player = tableState?.players.find(({ playerId }) => playerId === id)
    return player ? maskBotNameById(id, player.name) : 'Игрок'
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: somebody may leave afterwards, which says nothing new
  const words = useMemo(
    () => spokenMoves?.moves.map((move) => `${nameOf(move.playerId)}: ${describe(move)}`).join('. '),
    [spokenMoves],
  )
  const say = (cards: readonly string[], before: Record<number, string>) =>
    cards.map((card, index) => {
      const face = readCard(card)
      return (
        face && (
          <span key={`${tableState?.handId} ${card}`}>
            {before[index]}
            {nameCard(face)}.{' '}
          </span>
        )
      )
    })
  const { callAmount } = game
  const due = game.canCheck
    ? 'чек'
    : myPlayer && callAmount >= myPlayer.stack
      ? `олл-ин ${formatNumber(myPlayer.stack)}`
      : `колл ${formatNumber(callAmount)}`
  return (
    <VisuallyHidden aria-live="polite">
      {/* Another element each time: the same words twice would be read once. */}
      <p key={spokenMoves?.at}>{words}</p>
      <p>{say(game.myCards, { 0: 'Ваши карты: ' })}</p>
      <p>{say(tableState?.communityCards ?? [], STREETS)}</p>
      <p>{say(tableState?.secondBoard ?? [], { 0: 'Второй борд: ' })}</p>
      {game.isMyTurn && <p>Ваш ход, {due}</p>}
    </VisuallyHidden>
  )
}
