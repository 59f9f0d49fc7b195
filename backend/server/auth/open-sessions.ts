import type { Caller, Database } from '../database/database.ts'

/** More than a full hall has. */
const MOST_KNOWN = 10_000

export type OpenSessions = Awaited<ReturnType<typeof followSessions>>

/**
 * Who is still signed in: an access token alone would go on to open everything until it runs out. The database is asked once for
 * each session, and tells when one ends.
 */
export async function followSessions(database: Database) {
  const known = new Map<unknown, Promise<boolean>>()
  let ended = (_id: string) => {}

  let last: Promise<unknown> = Promise.resolve()
  let next: { ids: unknown[]; open: Promise<Set<unknown>> } | undefined

  /** Those who come while others are asked about are asked about together. */
  function findOpen(id: unknown): Promise<Set<unknown>> {
    if (!next) {
      const ids: unknown[] = []
      const open = last.then(async () => {
        next = undefined
        const { rows } = await database.run('select id from auth.sessions where id = any ($1::uuid[])', [ids])
        return new Set(rows.map((row) => row.id))
      })
      last = open.catch(() => {})
      next = { ids, open }
    }
    next.ids.push(id)
    return next.open
  }

  function ask(id: unknown): Promise<boolean> {
    if (known.size >= MOST_KNOWN) known.clear()
    const answer = findOpen(id).then((open) => open.has(id))
    known.set(id, answer)
    answer.catch(() => known.delete(id))
    return answer
  }

  const stopListening = await database.listen(
    'ended_sessions',
    (id) => {
      known.set(id, Promise.resolve(false))
      ended(id)
    },
    () => known.clear(),
  )
  return {
    async hasEnded({ claims }: Caller): Promise<boolean> {
      const { session_id: id } = claims
      return id !== undefined && !(await (known.get(id) ?? ask(id)))
    },
    /** Tells whoever keeps connections open. */
    onEnd(work: (id: string) => void) {
      ended = work
    },
    close: stopListening,
  }
}
