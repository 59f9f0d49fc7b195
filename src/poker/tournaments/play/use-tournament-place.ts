import { useEffect, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { toast } from '@/ui/toast.ts'
import { useOwnOnlineEntries } from '../queries.ts'

interface Asked {
  tableId: string
  /** Null at a cash table. */
  tournamentId: string | null
  playerId: string
  isWatching: boolean
}

/**
 * Which table of a tournament is shown to somebody: the one where he sits, whichever he has opened. When he is moved
 * the screen follows, and Back doesn't lead to the old one.
 */
export function useTournamentPlace({ tableId, tournamentId, playerId, isWatching }: Asked) {
  const { data: entries } = useOwnOnlineEntries(tournamentId ? playerId : '')
  const { search, state } = useLocation()
  const navigate = useNavigate()
  const entry = entries?.find((one) => one.tournament_id === tournamentId)
  const isPlaying = entry?.status === 'playing'
  const ownTable = isPlaying && !isWatching ? entry.table_id : null
  const told = useRef<string | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each table
  useEffect(() => {
    if (!ownTable) return
    if (ownTable !== tableId) navigate(`/table/${ownTable}${search}`, { replace: true, state })
    if (told.current === ownTable) return
    const seat = `место ${Number(entry?.seat_number) + 1}`
    const table = entry?.table?.name ?? 'Новый стол'
    if (told.current)
      toast.info('Вас переместили!', `Для балансировки столов вы переведены на: ${table}, ${seat}`)
    else toast.success(`Вы за столом: ${seat}`)
    told.current = ownTable
  }, [ownTable, tableId])

  return {
    tableId: ownTable ?? tableId,
    isSpectator: isWatching || (tournamentId !== null && entries !== undefined && !isPlaying),
  }
}
