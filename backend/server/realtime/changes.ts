import type { Database } from '../database/database.ts'
import type { Row } from './filters.ts'

export const KINDS = ['INSERT', 'UPDATE', 'DELETE'] as const

export interface ChangeKind {
  /** The table's number in the catalogue. */
  relation: number
  kind: (typeof KINDS)[number]
}

/** One row's change, as the triggers wrote it down. */
export interface Change extends ChangeKind {
  id: number
  /** The new row; null when it was deleted. */
  record: Row | null
  /** The deleted row. */
  old_record: Row | null
  at: string
}

interface Follower {
  /** What somebody wants to hear of. */
  followed(): ChangeKind[]
  /** Gets the changes in the order in which they became visible, a limited number at a time. */
  changed(changes: Change[]): Promise<void>
  /** Some changes may never be told: a database that crashed has lost its log of them. */
  interrupted(): void
}

const PAGE = 100
const TIDY_EVERY_MS = 15_000
const KEEP_MS = 5 * 60_000
/** So long the database goes on writing changes down that were followed once. */
const FOLLOWED_MS = 60 * 60_000

interface Following {
  /** From now on these changes are told. */
  follow(wanted: ChangeKind[]): Promise<void>
  end(): Promise<void>
}

/** Passes on every committed change of the followed tables. */
export async function followChanges(database: Database, follower: Follower): Promise<Following> {
  const followed = new Map<string, number>()
  /** Transactions that need no further look, with the time of their notice. */
  const known = new Map<string, number>()
  const waiting = new Set<string>()
  let reading: Promise<void> | undefined

  async function follow(wanted: ChangeKind[]) {
    const now = Date.now()
    const nameOf = ({ relation, kind }: ChangeKind) => `${relation} ${kind}`
    const missing = wanted.filter((change) => (followed.get(nameOf(change)) ?? 0) < now + FOLLOWED_MS / 2)
    if (!missing.length) return
    await database.run(
      `insert into platform.followed_changes (relation, kind, until)
         select relation::oid, kind, now() + $3::interval from unnest($1::int8[], $2::text[]) as wanted (relation, kind)
         order by 1, 2
         on conflict (relation, kind) do update set until = greatest(followed_changes.until, excluded.until)`,
      [missing.map(({ relation }) => relation), missing.map(({ kind }) => kind), `${FOLLOWED_MS} ms`],
    )
    for (const change of missing) followed.set(nameOf(change), now + FOLLOWED_MS)
  }

  function notice(tx: string) {
    if (known.has(tx)) return
    known.set(tx, Date.now())
    if (!follower.followed().length) return
    waiting.add(tx)
    reading ??= readWaiting()
  }

  async function readWaiting() {
    while (waiting.size) {
      const txs = [...waiting]
      waiting.clear()
      await passOn(txs).catch((error) => {
        console.error('[Realtime] changes could not be read:', error)
        for (const tx of txs) known.delete(tx)
      })
    }
    reading = undefined
  }

  async function passOn(txs: string[]) {
    let last = 0
    for (;;) {
      const { rows } = await database.run<Change>(
        `select id, relation::int8 as relation, kind, record, old_record, to_json(at) #>> '{}' as at
         from platform.changes
         where tx = any (string_to_array($1, ',')::xid8[]) and id > $2 and relation = any ($3::int8[]::oid[])
         order by id limit ${PAGE}`,
        [txs.join(','), last, follower.followed().map(({ relation }) => relation)],
      )
      if (rows.length) await follower.changed(rows)
      if (rows.length < PAGE) return
      last = rows.at(-1)?.id ?? last
    }
  }

  async function listTransactions() {
    const { rows } = await database.run<{ tx: string }>(
      'select distinct tx::text as tx from platform.changes',
    )
    return rows.map((row) => row.tx)
  }

  /** Clears the log, and finds what was written while the listening connection was being replaced. */
  async function tidy() {
    await database.run('delete from platform.changes where at < now() - $1::interval', [`${KEEP_MS} ms`])
    await follow(follower.followed())
    for (const [tx, time] of known) if (time < Date.now() - 2 * KEEP_MS) known.delete(tx)
    for (const tx of await listTransactions()) notice(tx)
  }

  const stopListening = await database.listen('platform_changes', notice, follower.interrupted)
  for (const tx of await listTransactions()) known.set(tx, Date.now())
  let tidying = Promise.resolve()
  const timer = setInterval(() => {
    tidying = tidy().catch((error) => console.error('[Realtime] log not tidied:', error.message))
  }, TIDY_EVERY_MS)
  return {
    follow,
    async end() {
      clearInterval(timer)
      await stopListening()
      await Promise.all([tidying, reading])
    },
  }
}
