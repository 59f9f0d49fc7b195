import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/toast.ts'
import type { TableSettings } from '../../protocol.ts'
import { PRACTICE_TABLE } from '../../protocol.ts'
import type { GameServerTable } from '../use-game-table.ts'
import { DEFAULT_TABLE_SETTINGS } from './table-settings.ts'

const COLUMNS = `small_blind, big_blind, ante, action_time_seconds, time_bank_seconds, straddle_enabled,
  mississippi_straddle_enabled, max_straddle_count, button_ante_enabled, button_ante_amount, big_blind_ante_enabled,
  big_blind_ante_amount, bomb_pot_enabled, bomb_pot_multiplier, bomb_pot_interval, bomb_pot_double_board, chat_enabled,
  chat_slow_mode, chat_slow_mode_interval, run_it_twice_enabled, rake_percent, rake_cap, auto_start_enabled,
  auto_start_delay_seconds`

const toColumn = (field: string) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)

async function readSettings(tableId: string): Promise<TableSettings> {
  const row: Record<string, unknown> = await unwrap(
    backendClient.from('poker_tables').select(COLUMNS).eq('id', tableId).single(),
  )
  const fields = Object.entries(DEFAULT_TABLE_SETTINGS)
  return Object.fromEntries(
    fields.map(([field, usual]) => [field, row[toColumn(field)] ?? usual]),
  ) as unknown as TableSettings
}

/** How a table is played, and the way to change it: the game server decides, and tells everybody. */
export function useTableSettings(tableId: string, game: GameServerTable) {
  const { tableState: state, changedSettings, error, updateTableSettings } = game
  const client = useQueryClient()
  const queryKey = ['poker-table', tableId, 'settings']
  const stored = useQuery({
    queryKey,
    queryFn: () => readSettings(tableId),
    enabled: tableId !== PRACTICE_TABLE,
  })
  const isSaving = useRef(false)

  useEffect(() => {
    if (!isSaving.current || !changedSettings) return
    isSaving.current = false
    toast.success('Настройки сохранены', 'Изменения применятся со следующей раздачи')
  }, [changedSettings])
  useEffect(() => {
    if (!isSaving.current || !error) return
    isSaving.current = false
    toast.error('Не удалось сохранить настройки', error)
  }, [error])

  const seen: Partial<TableSettings> = state
    ? {
        smallBlind: state.smallBlind,
        bigBlind: state.bigBlind,
        ante: state.ante,
        actionTimeSeconds: state.actionTimer,
        timeBankSeconds: state.timeBankSeconds,
      }
    : {}
  return {
    settings: { ...seen, ...stored.data, ...changedSettings },
    reload: () => client.invalidateQueries({ queryKey }),
    save(settings: TableSettings) {
      isSaving.current = updateTableSettings(settings)
      if (!isSaving.current) toast.error('Не удалось сохранить настройки')
    },
  }
}
