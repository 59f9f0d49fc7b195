import { useEffect, useState } from 'react'
import type { GameServerTable } from './use-game-table.ts'

const SHOWN_MS = 8000
const MOST_SHOWN = 3

/** What others have said until the chat is opened: the latest of it stands at the table for as long as it takes to read it. */
export function useUnreadWords({ chatMessages, myPlayer }: GameServerTable, isReading: boolean) {
  const said = chatMessages.at(-1)
  const last = said?.id ?? 0
  const [read, setRead] = useState(0)
  const [passed, setPassed] = useState(0)
  if (last > read && (isReading || said?.playerId === myPlayer?.playerId)) setRead(last)
  useEffect(() => {
    const pass = setTimeout(setPassed, SHOWN_MS, last)
    return () => clearTimeout(pass)
  }, [last])
  return {
    hasNews: last > read,
    words: chatMessages.slice(-MOST_SHOWN).filter(({ id }) => id > Math.max(read, passed)),
    close: () => setRead(last),
  }
}

export type UnreadWords = ReturnType<typeof useUnreadWords>
