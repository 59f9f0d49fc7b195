/*
 * Turns a change keyed by setting names into one keyed by columns, or into the reason for its
 * refusal. Names outside SETTINGS are ignored, and the first refusal ends the loop.
 */
import type { Tables } from '../../../src/core/backend/database.types.ts'
import { refuseSetting, SETTINGS } from '../../../src/poker/table-settings.ts'

type Row = Tables<'poker_tables'>

/** The columns that such a change changes, or in words why it can't be. */
export function readChange(change: Record<string, unknown>, stored: Row): Partial<Row> | string {
  const changes: Record<string, unknown> = {}
  for (const { name, column, isTournaments, ...setting } of SETTINGS) {
    const value = change[name]
    if (value === undefined || value === stored[column]) continue
    if (isTournaments && stored.table_type === 'tournament') return 'Блайнды и время задаёт турнир'
    const refusal = refuseSetting(setting, value)
    if (refusal) return `Настройка вне допустимого (${name}): ${refusal}`
    changes[column] = typeof value === 'number' && column !== 'rake_percent' ? Math.round(value) : value
  }
  // Changes lie over the stored row, so a new big blind sent alone is still compared with the
  // stored small blind.
  const { small_blind, big_blind } = { ...stored, ...changes }
  return small_blind > big_blind ? 'Малый блайнд больше большого' : changes
}
