import { useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { toast } from '@/ui/feedback/toast.ts'
import { useOwnOnlineEntries } from '../queries.ts'
import { nameSeat, tellMove } from './moves.ts'

interface Asked {
  tableId: string
  /** Null at a cash table. */
  tournamentId: string | null
  playerId: string
  isWatching: boolean
  /** Changes the address. */
  onLead: (tableId: string) => void
}

/**
 * Which table of a tournament is shown to somebody: the one where he sits, whichever he has opened. When he is moved
 * the screen follows, and Back doesn't lead to the old one.
 */
export function useTournamentPlace({ tableId, tournamentId, playerId, isWatching, onLead }: Asked) {
  const { data: entries } = useOwnOnlineEntries(tournamentId ? playerId : '')
  const { key } = useLocation()
  const entry = entries?.find((one) => one.tournament_id === tournamentId)
  const isPlaying = entry?.status === 'playing'
  const told = useRef<string | null>(null)
  /** Where the game server has sent him, as long as the backend knows nothing newer. */
  const [movedTo, setMovedTo] = useState<string | null>(null)
  const stored = useRef<string | null>(null)
  useEffect(() => {
    if (!entry || entry.table_id === stored.current) return
    stored.current = entry.table_id
    setMovedTo(null)
  }, [entry])
  // A player who is out keeps watching the table where he played last, though Back leads to the one he opened first.
  const ownTable = movedTo ?? (isWatching ? null : isPlaying ? entry.table_id : told.current)

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each table, and wherever Back leads
  useEffect(() => {
    if (!ownTable) return
    if (ownTable !== tableId) onLead(ownTable)
    if (!entry || told.current === ownTable) return
    if (isPlaying) {
      if (entry.table_id !== ownTable) toast.info('🔄 Вас пересадили за другой стол')
      else if (told.current) tellMove(entry)
      else toast.success(`Вы за столом: ${nameSeat(entry)}`)
    }
    told.current = ownTable
  }, [ownTable, tableId, key])

  return {
    tableId: ownTable ?? tableId,
    onMoved: setMovedTo,
    isSpectator: isWatching || (tournamentId !== null && entries !== undefined && !isPlaying),
  }
}
