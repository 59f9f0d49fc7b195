import { VisuallyHidden } from '@mantine/core'
import { useMemo } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { maskBotNameById } from '../../bots/nicknames.ts'
import { readHandAction } from '../../hands/words.ts'
import type { Move } from '../state/table-view.ts'
import type { GameServerTable } from '../use-game-table.ts'

function describe({ action, amount }: Move): string {
  if (action === 'win') return `выигрывает ${formatNumber(amount)}`
  const read = readHandAction({ actionType: action, amount })
  return read.amount ? `${read.name} ${formatNumber(read.amount)}` : read.name
}

/** What others do, for screen readers. */
export function SpokenMoves({ game: { spokenMoves, tableState } }: { game: GameServerTable }) {
  const nameOf = (id: string) => {
    const player = tableState?.players.find(({ playerId }) => playerId === id)
    return player ? maskBotNameById(id, player.name) : 'Игрок'
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: somebody may leave afterwards, which says nothing new
  const words = useMemo(
    () => spokenMoves?.moves.map((move) => `${nameOf(move.playerId)}: ${describe(move)}`).join('. '),
    [spokenMoves],
  )
  return (
    <VisuallyHidden component="p" aria-live="polite">
      {/* Another element each time: the same words twice would be read once. */}
      <span key={spokenMoves?.at}>{words}</span>
    </VisuallyHidden>
  )
}
