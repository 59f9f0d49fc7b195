import type { Caller, Run } from '../database/database.ts'
import type { Row } from './filters.ts'

export interface PublishedTable {
  id: number
  name: string
  columns: { name: string; type: string }[]
  /** The columns of the primary key. */
  key: string[] | null
  /** For each role the columns that it may select, and the condition that a row must meet. */
  readers: Record<Caller['role'], { rule: string; columns: string[] }>
}

export async function readPublishedTables(run: Run): Promise<Map<number, PublishedTable>> {
  await run('call platform.capture_published_tables()')
  const { rows } = await run<PublishedTable>('select * from platform.published_tables')
  return new Map(rows.map((table) => [table.id, table]))
}

/** A caller as far as row rules can tell him from others. */
export interface Reader extends Caller {
  key: string
}

/** All screens without a sign-in are one reader, and so are the devices of one account. */
export function toReader({ role, claims }: Caller): Reader {
  const { iat: _issued, exp: _expires, session_id: _session, ...lasting } = claims
  return { role, claims: lasting, key: `${role} ${JSON.stringify(lasting)}` }
}

/** May this reader see this row? */
export interface RowQuestion {
  table: PublishedTable
  reader: Reader
  row: Row
}

/** Gives the questions whose answer is yes, with one query for all readers of a table and role. */
export async function askRules(run: Run, questions: RowQuestion[]): Promise<Set<RowQuestion>> {
  const isOpen = ({ table, reader }: RowQuestion) => table.readers[reader.role].rule === 'true'
  const allowed = new Set(questions.filter(isOpen))
  const doubtful = questions.filter((question) => !allowed.has(question))
  for (const group of groupBy(doubtful, ({ table, reader }) => `${table.id} ${reader.role}`)) {
    const [{ table, reader }] = group
    const places = new Map([...new Set(group.map(({ row }) => row))].map((row, place) => [row, place]))
    const askers = groupBy(group, (question) => question.reader.key)
    const { rows } = await run<{ answers: boolean[] | null }>(
      'select answers from platform.may_read($1, $2, $3, $4) as answers',
      [
        table.id,
        reader.role,
        JSON.stringify(
          askers.map((asked) => ({
            claims: asked[0].reader.claims,
            places: asked.map(({ row }) => places.get(row)),
          })),
        ),
        JSON.stringify([...places.keys()]),
      ],
    )
    for (const [at, asked] of askers.entries())
      for (const [place, question] of asked.entries()) if (rows[at]?.answers?.[place]) allowed.add(question)
  }
  return allowed
}

export function groupBy<T>(items: T[], keyOf: (item: T) => string): [T, ...T[]][] {
  const groups = new Map<string, [T, ...T[]]>()
  for (const item of items) {
    const group = groups.get(keyOf(item))
    if (group) group.push(item)
    else groups.set(keyOf(item), [item])
  }
  return [...groups.values()]
}
