/*
 * Joins a table's stored settings with the changes that arrive over the game connection, and sends
 * new ones through that same connection. A save isn't finished when it is sent: the saving ref
 * keeps what was asked for until changedSettings shows the same values or an error comes, and one
 * of the two effects then clears it and tells the user.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { PRACTICE_TABLE } from '../../protocol.ts'
import { SETTINGS, settingsOf, type TableSettings } from '../../table-settings.ts'
import type { GameServerTable } from '../use-game-table.ts'

const COLUMNS = ['table_type', ...SETTINGS.map(({ column }) => column)].join(', ')

const readSettings = (tableId: string): Promise<Record<string, unknown>> =>
  unwrap(backendClient.from('poker_tables').select(COLUMNS).eq('id', tableId).single())

/** How a table is played, and the way to change it: the game server decides, and tells everybody. */
export function useTableSettings(tableId: string, game: GameServerTable) {
  const { tableState: state, changedSettings, error, updateTableSettings } = game
  const client = useQueryClient()
  // Begins like the key of useTableRecord, which is why useLookAgain asks for an exact match and
  // leaves this query alone.
  const queryKey = ['poker-table', tableId, 'settings']
  const stored = useQuery({
    queryKey,
    queryFn: () => readSettings(tableId),
    enabled: tableId !== PRACTICE_TABLE,
  })
  // Null while no answer is awaited, so that changes made by others raise no message.
  const saving = useRef<Partial<TableSettings> | null>(null)

  useEffect(() => {
    if (!saving.current || !changedSettings) return
    // Somebody else may have changed others at the same time.
    const sent = Object.entries(saving.current)
    if (sent.some(([name, value]) => changedSettings[name as keyof TableSettings] !== value)) return
    saving.current = null
    toast.success('Настройки сохранены', 'Изменения применятся со следующей раздачи')
  }, [changedSettings])
  useEffect(() => {
    if (!saving.current || !error) return
    saving.current = null
    toast.error('Не удалось сохранить настройки', error)
  }, [error])

  // Keyed by column name like a stored row, so settingsOf can read either. It serves the practice
  // table, which is never queried, and the time before the row has loaded.
  const seen = state && {
    small_blind: state.smallBlind,
    big_blind: state.bigBlind,
    ante: state.ante,
    action_time_seconds: state.actionTimer,
    time_bank_seconds: state.timeBankSeconds,
  }
  const settings = { ...settingsOf(stored.data ?? seen ?? {}), ...changedSettings }
  return {
    settings,
    isTournament: stored.data?.table_type === 'tournament',
    reload: () => client.invalidateQueries({ queryKey }),
    save(changes: Partial<TableSettings>) {
      // Sends the full settings along with the names of those that were changed.
      const isSent = updateTableSettings({ ...settings, ...changes }, Object.keys(changes))
      saving.current = isSent ? changes : null
      if (!isSent) toast.error('Не удалось сохранить настройки')
    },
  }
}
