/*
 * Finds a knockout by comparing each new reading of the entries with the one before, and keeps it
 * as an event for a banner until the caller clears it with the returned function.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { type OnlineEntry, useOnlineEntries, useOnlineTournament } from '../queries.ts'
import { findKnockout, paidFor } from './bounty.ts'
import { entrantName } from './entrant-name.ts'
import type { KnockoutEvent } from './KnockoutBanner.tsx'

/** The latest knockout at a table, until it has been told. */
export function useKnockouts(tournamentId: string, tableId: string, playerId: string | null) {
  const { data: entries } = useOnlineEntries(tournamentId)
  const { data: tournament } = useOnlineTournament(tournamentId)
  const format = tournament?.tournament_format ?? ''
  // A ref, because replacing the last reading needn't render anything.
  const before = useRef<OnlineEntry[]>([])
  const [event, setEvent] = useState<KnockoutEvent | null>(null)

  useEffect(() => {
    if (!entries) return
    const gone = findKnockout(before.current, entries, tableId, playerId)
    // Stored before the way out below, so a run caused only by a changed format compares the
    // entries with themselves.
    before.current = entries
    const hunter = entries.find(({ player_id }) => player_id === gone?.eliminated_by)
    if (!gone || !hunter) return
    setEvent({
      eliminatorPlayerId: hunter.player_id,
      eliminatedPlayerId: gone.player_id,
      eliminatorPlayerName: entrantName(hunter),
      eliminatedPlayerName: entrantName(gone),
      bountyAmount: paidFor(gone.bounty_value, format),
    })
  }, [entries, tableId, playerId, format])

  // The clearing function stays the same between renders, so effects can depend on it.
  return [event, useCallback(() => setEvent(null), [])] as const
}
