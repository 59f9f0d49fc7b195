import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { ownEntriesKey } from '../queries.ts'

/**
 * What the game server has said to a player, once his entries have been read again: they tell more, but not every
 * server writes there first.
 */
export function useHeard<T>(said: T | null, playerId: string | null): T | null {
  const client = useQueryClient()
  const [heard, setHeard] = useState<T | null>(null)
  useEffect(() => {
    if (!said) return
    const queryKey = ownEntriesKey(playerId ?? '')
    client.invalidateQueries({ queryKey }).then(() => setHeard(said))
  }, [client, said, playerId])
  return heard === said ? heard : null
}
