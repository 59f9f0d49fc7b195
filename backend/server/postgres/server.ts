import { type ChildProcess, execFile } from 'node:child_process'
import { chmod, realpath } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as sleep } from 'node:timers/promises'
import { findFreePort } from '../free-port.ts'
import { chooseAccount, runAs, tryAs } from './account.ts'
import { endEarlier, findLock } from './earlier.ts'
import { ensureFolder, explain, readPassword, readVersion } from './folder.ts'
import { findPrograms } from './programs.ts'

export interface Server {
  address: string
  stop(): Promise<void>
}

export interface Options {
  /** Off for tests, whose data nobody wants back: then nothing waits for the disk. */
  isLasting?: boolean
}

interface Running {
  /** Fails with the reason when it ends before it answers. */
  ready: Promise<void>
  ended: Promise<void>
  signal(name: 'SIGINT' | 'SIGQUIT'): void
}

const LONGEST_PAUSE = 30_000
const PATIENCE = 30_000
/** What may be gone in a moment: somebody on the port, or the last of those who served an earlier start. */
const PASSING = /could not (bind|create any TCP)|lock file|still in use|gave no reason/

/** Runs PostgreSQL on the folder, for this process alone, and starts it again whenever it ends by itself. */
export async function startServer(folder: string, { isLasting = true }: Options = {}): Promise<Server> {
  await ensureFolder(folder, isLasting)
  const { postgres } = await findPrograms(await readVersion(folder))
  const account = await chooseAccount(folder, postgres)
  const data = join(await realpath(folder), 'data')
  // A copy that was put back may be open to others, which PostgreSQL refuses.
  await chmod(data, 0o700)
  const password = await readPassword(folder)
  const lock = await findLock(account, folder)
  const isLocked = async () => lock.length > 0 && (await tryAs(account, ...lock, 'true')) !== 0
  await endEarlier(data, password, isLocked)

  const ending = new AbortController()
  const rest = (time: number) => sleep(time, null, { signal: ending.signal }).catch(() => {})
  let port = await findFreePort()
  let current: Running

  /** Tries until it answers, is no longer wanted, or `failed` throws. */
  async function bringUp(failed: (reason: string) => void | Promise<void>) {
    for (let pause = 100; !ending.signal.aborted; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
      const [program = '', ...options] = [...lock, postgres, '-D', data, ...list(settings(port, isLasting))]
      const child = runAs(account, program, options, {
        stdio: ['ignore', 'ignore', 'pipe'],
        // Away from the terminal, whose Ctrl-C would end it before the last answers are given.
        detached: true,
      })
      current = follow(child, postgres)
      const reason = await current.ready.then(() => null, String)
      if (reason === null) return
      await failed(reason)
      await rest(pause)
    }
  }

  async function keepRunning() {
    for (let pause = 0; ; ) {
      const since = performance.now()
      await current.ended
      if (ending.signal.aborted) return
      console.error('[Database] PostgreSQL ended unexpectedly and is started again')
      await rest(pause)
      // One that ends soon after each start would otherwise go round and round.
      pause = performance.now() - since < 10_000 ? Math.min(2 * pause + 500, LONGEST_PAUSE) : 0
      let told = ''
      await bringUp((reason) => {
        if (reason !== told) console.error(`[Database] It does not start: ${reason}`)
        told = reason
      })
    }
  }

  const until = performance.now() + PATIENCE
  await bringUp(async (reason) => {
    if (!PASSING.test(reason) || performance.now() > until)
      throw new Error(`The database in ${folder} cannot be opened: ${reason}`)
    port = await findFreePort()
  })
  const running = keepRunning()
  return {
    address: `postgres://postgres:${password}@127.0.0.1:${port}/postgres`,
    async stop() {
      ending.abort()
      current.signal('SIGINT')
      const hurry = setTimeout(() => current.signal('SIGQUIT'), PATIENCE)
      await running
      clearTimeout(hurry)
    },
  }
}

const settings = (port: number, isLasting: boolean) => ({
  port,
  listen_addresses: '127.0.0.1',
  unix_socket_directories: '',
  max_connections: isLasting ? 60 : 400,
  timezone: 'UTC',
  // One copy of the data, which nobody follows.
  wal_level: 'minimal',
  max_wal_senders: 0,
  max_logical_replication_workers: 0,
  max_wal_size: '256MB',
  // What is written again and again takes up no more room than it must, nor does any question.
  autovacuum_naptime: '15s',
  temp_file_limit: '512MB',
  // Requests are small and many: what helps a single large one only costs them.
  jit: 'off',
  max_parallel_workers_per_gather: 0,
  // Most of what is asked for lies in memory, or on a disk that finds everything equally fast.
  random_page_cost: 1.1,
  // What its own state is, not what was wrong with a statement.
  log_min_messages: 'log',
  log_line_prefix: '',
  log_checkpoints: 'off',
  lc_messages: 'C',
  ...(!isLasting && { fsync: 'off', full_page_writes: 'off', synchronous_commit: 'off' }),
})

const list = (options: object) =>
  Object.entries(options).flatMap(([name, value]) => ['-c', `${name}=${value}`])

function follow(child: ChildProcess, program: string): Running {
  const said: string[] = []
  const signal: Running['signal'] = (name) => {
    // Windows has no signals; PostgreSQL brings its own.
    if (process.platform !== 'win32') child.kill(name)
    else execFile(join(dirname(program), 'pg_ctl'), ['kill', name.slice(3), String(child.pid)], () => {})
  }
  const endWithUs = () => signal('SIGINT')
  process.once('exit', endWithUs)
  const ended = new Promise<void>((done) => {
    child.once('error', (error) => said.push(error.message))
    child.once('close', () => {
      process.off('exit', endWithUs)
      done()
    })
  })
  const ready = new Promise<void>((answers, failed) => {
    let hasAnswered = false
    createInterface({ input: child.stderr as NodeJS.ReadableStream }).on('line', (line) => {
      said.push(line)
      said.splice(0, said.length - 20)
      if (hasAnswered && /PANIC|terminated by signal/.test(line)) console.error('[Database]', line)
      // Told to end by somebody else, it lets nobody in any more, but waits for us to leave.
      if (line.includes('received smart shutdown request')) signal('SIGINT')
      if (!line.includes('ready to accept connections')) return
      hasAnswered = true
      answers()
    })
    ended.then(() => failed(explain(said)))
  })
  return { ready, ended, signal }
}
