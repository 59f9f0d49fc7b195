import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { unwrap } from '@/core/writing/write.ts'
import { PRACTICE_TABLE } from '../protocol.ts'

const PRACTICE = {
  id: PRACTICE_TABLE,
  name: 'Тренировочный стол',
  table_type: 'cash',
  tournament_id: null,
  max_players: 6,
  min_buy_in: 200,
  max_buy_in: 2000,
} as const

async function readTable(id: string) {
  if (id === PRACTICE_TABLE) return PRACTICE
  if (!isUuid(id)) return null
  const columns = 'id, name, table_type, tournament_id, max_players, min_buy_in, max_buy_in'
  return unwrap(
    backendClient
      .from('poker_tables')
      .select(columns)
      .eq('id', id)
      // A closed cash table is kept for its history only.
      .or('closed_at.is.null,table_type.eq.tournament,server_id.not.is.null')
      .maybeSingle(),
  )
}

/**
 * What doesn't change while a table is played; null where there is no such table. Whoever is led to another table of his
 * tournament sees no empty page in between.
 */
export const useTableRecord = (id: string, isLedOn = true) =>
  useQuery({
    queryKey: ['poker-table', id],
    queryFn: () => readTable(id),
    placeholderData: isLedOn ? keepPreviousData : undefined,
  })

/** Reads the table's record again once the server has closed the connection: the table may have been deleted. */
export function useLookAgain(id: string, closedBecause: string | null) {
  const client = useQueryClient()
  useEffect(() => {
    if (closedBecause) client.invalidateQueries({ queryKey: ['poker-table', id], exact: true })
  }, [client, id, closedBecause])
}
