import { randomUUID } from 'node:crypto'
import { readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import pg from 'pg'
import { type Account, tryAs } from './account.ts'

const PATIENCE = 30_000
const LOCKED = 75

/**
 * Two servers on one folder would destroy it, and those of two containers don't see each other. So it runs under a
 * lock on the folder, which falls when its last process has ended. Empty where the system has no such lock.
 */
export async function findLock(account: Account, folder: string): Promise<string[]> {
  const lock = ['flock', '--no-fork', '--nonblock', '--conflict-exit-code', String(LOCKED), folder]
  const code = await tryAs(account, ...lock, 'true')
  return code === 0 || code === LOCKED ? lock : []
}

/** Where this process's forerunner was killed, the PostgreSQL it had started may still be at work. */
export async function endEarlier(data: string, password: string, isLocked: () => Promise<boolean>) {
  const file = join(data, 'postmaster.pid')
  for (const until = performance.now() + PATIENCE; performance.now() < until; await sleep(100)) {
    const note = await readFile(file, 'utf8').catch(() => '')
    const [pid = 0, , , port = 0] = note.split('\n').map(Number)
    const isThere = pid > 0 && isAlive(pid)
    // After a crash the number can be another program's, so it is asked before it is ended.
    const answer = isThere ? await ask(data, port, password) : 'nobody'
    if (answer === 'at work') process.kill(pid, 'SIGINT')
    if (answer !== 'nobody' || (await isLocked())) continue
    // Under our own number, PostgreSQL takes the note for an old one.
    if (isThere) await writeFile(file, note.replace(/^\d+/, String(process.pid)))
    return
  }
  throw new Error(`${data} is in use by another server, perhaps in another container`)
}

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

type Answer = 'at work' | 'starting or ending' | 'nobody'

/** Only the one that was started on this folder, or on that of which it is a copy, knows its password. */
async function ask(data: string, port: number, password: string): Promise<Answer> {
  const client = new pg.Client({
    host: '127.0.0.1',
    port,
    user: 'postgres',
    password,
    database: 'postgres',
    connectionTimeoutMillis: 5000,
  })
  client.on('error', () => {})
  try {
    await client.connect()
    return await findPlace(client, data)
  } catch (error) {
    return (error as { code?: string }).code === '57P03' ? 'starting or ending' : 'nobody'
  } finally {
    await client.end().catch(() => {})
  }
}

/** What is put into the folder is seen by the one that works there. */
async function findPlace(client: pg.Client, data: string): Promise<Answer> {
  const mark = `asked-${randomUUID()}`
  await writeFile(join(data, mark), '')
  try {
    const { rowCount } = await client.query('select from pg_stat_file($1, true) where size = 0', [mark])
    return rowCount ? 'at work' : 'nobody'
  } catch {
    return 'starting or ending'
  } finally {
    await rm(join(data, mark))
  }
}
