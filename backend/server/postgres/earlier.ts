import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import pg from 'pg'

const PATIENCE = 30_000

/**
 * Where this process's forerunner was killed, the PostgreSQL it had started may still be at work. It left a
 * note with its process number, but after a crash that number can be another program's: so it is asked first.
 */
export async function endEarlier(data: string, password: string) {
  const file = join(data, 'postmaster.pid')
  const note = await readFile(file, 'utf8').catch(() => '')
  const [pid = 0, , , port = 0] = note.split('\n').map(Number)
  const until = Date.now() + PATIENCE
  while (pid > 0 && isAlive(pid) && Date.now() < until) {
    const answer = await ask(port, password)
    if (answer === 'nobody') {
      // Under our own number, PostgreSQL takes the note for an old one.
      await writeFile(file, note.replace(/^\d+/, String(process.pid)))
      return
    }
    if (answer === 'at work') process.kill(pid, 'SIGINT')
    await sleep(50)
  }
}

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

/** Only the one that was started on this folder knows its password. */
async function ask(port: number, password: string): Promise<'at work' | 'starting or ending' | 'nobody'> {
  const client = new pg.Client({
    ...{ host: '127.0.0.1', port, user: 'postgres', password, database: 'postgres' },
    connectionTimeoutMillis: 5000,
  })
  client.on('error', () => {})
  try {
    await client.connect()
    return 'at work'
  } catch (error) {
    return (error as { code?: string }).code === '57P03' ? 'starting or ending' : 'nobody'
  } finally {
    await client.end().catch(() => {})
  }
}
