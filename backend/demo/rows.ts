import { createHash } from 'node:crypto'
import type { Database as Schema, TablesInsert } from '../../src/core/backend/database.types.ts'
import type { Run } from '../server/database/database.ts'

export type TableName = keyof Schema['public']['Tables']

/**
 * The same name always gives the same id, so that rows refer to each other by what they are called. It is written as
 * the database writes it, since some stand inside of JSON.
 */
export const idOf = (
  kind: 'player' | 'club' | 'tournament' | 'structure' | 'online' | 'wallet' | 'table' | 'hand',
  name: string,
) =>
  createHash('md5')
    .update(`${kind} ${name}`)
    .digest('hex')
    .replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')

/** One statement for all rows that name the same columns; the other columns take their defaults. */
export async function insertRows<Table extends TableName>(
  run: Run,
  table: Table,
  rows: TablesInsert<Table>[],
): Promise<void> {
  const groups = new Map<string, TablesInsert<Table>[]>()
  for (const row of rows) {
    const named = Object.entries(row).flatMap(([name, value]) => (value === undefined ? [] : [`"${name}"`]))
    const columns = named.sort().join(', ')
    const group = groups.get(columns)
    if (group) group.push(row)
    else groups.set(columns, [row])
  }
  for (const [columns, group] of groups) {
    await run(
      `insert into ${table} (${columns}) select ${columns} from jsonb_populate_recordset(null::${table}, $1)`,
      [JSON.stringify(group)],
    )
  }
}
