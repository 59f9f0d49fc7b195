import { existsSync, fdatasyncSync } from 'node:fs'
import { mkdir, rename, rm } from 'node:fs/promises'
import { types as embeddedTypes, PGlite, protocol } from '@electric-sql/pglite'
import { ACT_AS, actingValues } from './acting.ts'
import type { Database, Question, Run } from './database.ts'

/** How many statements stay planned; each takes some memory. */
const PLANNED = 500

export async function openEmbedded(folder?: string): Promise<Database> {
  if (folder && !existsSync(folder)) await createFolder(folder)
  const base = await PGlite.create({
    dataDir: folder,
    parsers: { [embeddedTypes.INT8]: Number, [embeddedTypes.NUMERIC]: Number },
    // `-F` would tell the database that nothing has to reach the disk.
    startParams: [...PGlite.defaultStartParams.filter((one) => one !== '-F'), '-c', 'wal_sync_method=fsync'],
  })
  if (folder) reachDisk(base)
  const runOn =
    (target: Pick<PGlite, 'query'>): Run =>
    async <T>(sql: string, values?: unknown[]) => {
      const result = await target.query<T>(sql, values)
      return { rows: result.rows, affected: result.affectedRows ?? 0 }
    }
  return {
    run: runOn(base),
    script: async (sql) => {
      await base.exec(sql)
    },
    transaction: (work, caller) =>
      base.transaction(async (tx) => {
        const run = runOn(tx as unknown as PGlite)
        if (caller) await run(ACT_AS, actingValues(caller))
        return work(run)
      }),
    ask: createAsk(base),
    listen: (channel, heard) => base.listen(channel, heard),
    close: () => base.close(),
  }
}

/** A new database gets its place only when it is whole: a start that was cut off begins again. */
async function createFolder(folder: string) {
  const unfinished = `${folder}-new`
  await rm(unfinished, { recursive: true, force: true })
  await mkdir(unfinished, { recursive: true })
  await (await PGlite.create(unfinished)).close()
  await rename(unfinished, folder)
}

/**
 * The files of the embedded database lack the call that waits for the disk. With it, what was
 * answered also survives a laptop whose battery gives out.
 */
function reachDisk({ Module: { FS } }: PGlite) {
  const file = FS.open(`${PGlite.paths.PGDATA}/PG_VERSION`, 'r') as unknown as {
    stream_ops: { fsync?: (opened: { nfd: number }) => number }
  }
  file.stream_ops.fsync = ({ nfd }) => {
    fdatasyncSync(nfd)
    return 0
  }
  FS.close(file as never)
}

/**
 * Sends role and statement in one message. Up to its final sync the database treats it as one
 * transaction, so neither a begin nor a commit is needed.
 */
function createAsk(base: PGlite): Database['ask'] {
  const { serialize } = protocol
  /** Statement names by what they run, the longest unused first. */
  const planned = new Map<string, string>()
  let count = 0

  function step(key: string, sql: string, values: (string | null)[]) {
    const known = planned.get(key)
    const name = known ?? `ask${++count}`
    planned.delete(key)
    planned.set(key, name)
    return [
      ...(known ? [] : [serialize.parse({ name, text: sql })]),
      serialize.bind({ statement: name, values }),
      serialize.execute({}),
    ]
  }

  function forget(key: string) {
    const name = planned.get(key)
    planned.delete(key)
    return serialize.close({ type: 'S', name })
  }

  return async ({ sql, values, caller, readOnly }: Question) => {
    // Row rules are part of the plan, so each role has its own.
    const key = `${caller.role} ${sql}`
    const send = async () => {
      const oldest = planned.size > PLANNED ? [...planned.keys()].slice(0, PLANNED / 10) : []
      const message = Buffer.concat([
        ...oldest.map(forget),
        ...step(ACT_AS, ACT_AS, actingValues(caller, readOnly)),
        ...step(key, sql, values),
        serialize.sync(),
      ])
      try {
        return await base.execProtocol(message)
      } catch (error) {
        // Whether it was planned before it failed is not known.
        await base.execProtocol(Buffer.concat([forget(key), forget(ACT_AS), serialize.sync()]))
        throw error
      }
    }
    const { messages } = await base._runExclusiveTransaction(() => base.runExclusive(send))
    const rows = messages.filter((message) => message.name === 'dataRow')
    return (rows[1] as unknown as { fields: (string | null)[] } | undefined)?.fields ?? []
  }
}
