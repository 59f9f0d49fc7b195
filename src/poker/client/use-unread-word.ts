import { useState } from 'react'
import type { GameServerTable } from './use-game-table.ts'

/** What somebody else has said last, until the chat is opened. */
export function useUnreadWord({ chatMessages, myPlayer }: GameServerTable, isReading: boolean) {
  const said = chatMessages.at(-1)
  const [heard, setHeard] = useState(0)
  if (!said || said.id <= heard) return undefined
  if (!isReading && said.playerId !== myPlayer?.playerId) return said
  setHeard(said.id)
  return undefined
}
