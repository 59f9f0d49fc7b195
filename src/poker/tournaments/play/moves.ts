import { useEffect, useRef } from 'react'
import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { type OwnOnlineEntry, useOwnOnlineEntries } from '../queries.ts'

type Seat = Pick<OwnOnlineEntry, 'table' | 'seat_number'>

export const nameSeat = ({ seat_number }: Pick<Seat, 'seat_number'>) => `место ${Number(seat_number) + 1}`

export const tellMove = (entry: Seat, offer?: ToastOffer) =>
  toast.info(
    'Вас переместили!',
    `Для балансировки столов вы переведены на: ${entry.table?.name ?? 'Новый стол'}, ${nameSeat(entry)}`,
    offer,
  )

/** Tells a player who looks at something else that his tournament has begun, or that he sits at another table now. */
export function useMoveNotices(playerId: string, openTable: (tableId: string, tournamentId: string) => void) {
  const { data: entries } = useOwnOnlineEntries(playerId)
  const tables = useRef(new Map<string, string | null>())
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each move
  useEffect(() => {
    for (const entry of entries ?? []) {
      const { tournament_id, table_id, tournament } = entry
      const before = tables.current.get(tournament_id)
      tables.current.set(tournament_id, table_id)
      if (!table_id || before === undefined || before === table_id) continue
      const accept = () => openTable(table_id, tournament_id)
      if (before) tellMove(entry, { label: 'Перейти сейчас', accept })
      else toast.info('Турнир начался', tournament.name, { label: 'Войти за стол', accept })
    }
  }, [entries])
}
