import { useEffect } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import type { GameServerTable } from '../../client/use-game-table.ts'
import { isInPlay } from '../online-entry.ts'
import { readTableToWatch, useOnlineTournament } from '../queries.ts'

interface Watched {
  tableId: string
  tournamentId: string
  isSpectator: boolean
  onMoved: (tableId: string) => void
}

/** Leads whoever watches on to a table in play once everybody has left this one. */
export function useNextTable({ tableState }: GameServerTable, watched: Watched) {
  const { tableId, tournamentId, isSpectator, onMoved } = watched
  const { data: tournament } = useOnlineTournament(tournamentId)
  const isLeft =
    isSpectator && tableState?.players.length === 0 && Boolean(tournament && isInPlay(tournament.status))
  useEffect(() => {
    if (!isLeft) return
    let isGone = false
    readTableToWatch(tournamentId).then(
      (next) => {
        if (isGone || !next || next.id === tableId) return
        onMoved(next.id)
        toast.info('Этот стол закрылся', `Вы смотрите: ${next.name}`)
      },
      // It stays empty; its page leads back to the lobby.
      () => {},
    )
    return () => {
      isGone = true
    }
  }, [isLeft, tableId, tournamentId, onMoved])
}
