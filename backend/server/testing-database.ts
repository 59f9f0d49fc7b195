import { createHash, randomUUID } from 'node:crypto'
import { cpSync, existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { makeAdministrator } from './administrator.ts'
import { hashPassword } from './auth/passwords.ts'
import type { Database } from './database/database.ts'
import { openEmbedded } from './database/embedded-database.ts'
import { prepareDatabase, readSqlFiles } from './database/prepare.ts'
import { openServer } from './database/server-database.ts'
import { type Options, type Server, startServer } from './postgres/server.ts'

/**
 * Preparing a database takes seconds, copying one a fraction of that. So the first test run after a
 * change of the schema prepares one, and each test file works on a copy of its own.
 */

const prepared = fileURLToPath(new URL('../../.cache/test-databases/', import.meta.url))
const HOUR = 3_600_000

export const members = ['player', 'staff', 'owner', 'admin'] as const
export type Member = (typeof members)[number]

/** Ids that every copy has, so that a failing test names the same rows each time. */
const idsOf = (kind: number) =>
  Object.fromEntries(
    members.map((member, at) => [member, `00000000-0000-4000-8000-00000000${kind}00${at + 1}`]),
  ) as Record<Member, string>
export const accounts = idsOf(1)
export const players = idsOf(2)
export const emailOf = (member: Member) => `${member}@test.local`
export const PASSWORD = 'test-password'

async function addMembers(database: Database) {
  const password = await hashPassword(PASSWORD)
  for (const member of members) {
    await database.run(
      `insert into auth.users (id, email, encrypted_password, email_confirmed_at) values ($1, $2, $3, now())`,
      [accounts[member], emailOf(member), password],
    )
    await database.run('insert into players (id, name, user_id) values ($1, $2, $3)', [
      players[member],
      member,
      accounts[member],
    ])
  }
  await makeAdministrator(database.run, emailOf('admin'))
}

/** Changes with every file that decides what a prepared database holds. */
async function nameFolder(): Promise<string> {
  const hash = createHash('sha256')
  for (const file of ['./testing-database.ts', './postgres/folder.ts'])
    hash.update(await readFile(new URL(file, import.meta.url)))
  for (const { name, sql } of await readSqlFiles()) hash.update(name).update(sql)
  return hash.digest('hex').slice(0, 16)
}

/** A folder with a prepared database in it. Nobody opens it: who needs one copies it. */
export async function prepareFolder(): Promise<string> {
  const folder = join(prepared, await nameFolder())
  if (existsSync(folder)) return folder
  await mkdir(prepared, { recursive: true })
  for (const old of await readdir(prepared)) {
    const { mtimeMs } = await stat(join(prepared, old))
    if (Date.now() - mtimeMs > HOUR) await rm(join(prepared, old), { recursive: true, force: true })
  }
  // Only a finished one gets its name; of two runs that prepare one at a time, the first counts.
  const unfinished = join(prepared, randomUUID(), 'postgres')
  await mkdir(dirname(unfinished))
  const database = await openEmbedded(unfinished, { isLasting: false })
  try {
    await prepareDatabase(database)
    await addMembers(database)
  } finally {
    await database.close()
  }
  await rename(unfinished, folder).catch(() => {})
  await rm(dirname(unfinished), { recursive: true, force: true })
  return folder
}

/** A PostgreSQL of one run's own, whose database `postgres` is the prepared one. */
export async function startTestServer(options: Options = { isLasting: false }): Promise<Server> {
  const place = await mkdtemp(join(tmpdir(), 'tavrello-postgres-'))
  const folder = join(place, 'postgres')
  // Five times as fast as the one that doesn't block.
  cpSync(await prepareFolder(), folder, { recursive: true })
  const server = await startServer(folder, options)
  return {
    address: server.address,
    async stop() {
      await server.stop()
      await rm(place, { recursive: true, force: true })
    },
  }
}

/** Names the server of this run to the test files, which are processes of their own. */
export const SERVER_VARIABLE = 'TEST_POSTGRES'

const addressOf = (name: string) => {
  const address = new URL(process.env[SERVER_VARIABLE] ?? '')
  address.pathname = name
  return address.href
}

/** A database can only be copied while nobody uses it, so this is done from another. */
async function fromOutside(sql: string) {
  const database = await openServer(addressOf('template1'))
  await database.script(sql).finally(() => database.close())
}

export interface TestDatabase extends Database {
  address: string
  /** Adds a row and gives its id. */
  insert(sql: string, values?: unknown[]): Promise<string>
  /** Gives the club's id. */
  foundClub(name?: string, head?: string): Promise<string>
  /** One statement on behalf of an account, under its row rules. Lists and objects are sent as JSON. */
  as<T = Record<string, unknown>>(account: string, sql: string, values?: unknown[]): Promise<T[]>
  /** Another one just like it. Whoever uses this one connects again. */
  copy(): Promise<TestDatabase>
  /** Comes to this version once more, as if an earlier one had left what it holds. */
  upgrade(): Promise<void>
  /** For tests with thousands of writes: nobody is told of them, which takes half of their time. */
  hush(): Promise<unknown>
}

/** Of the prepared database; of `template0` it is an empty one. */
export async function openCopy(original = 'postgres'): Promise<TestDatabase> {
  const name = `copy_${randomUUID().slice(0, 8)}`
  await fromOutside(`create database ${name} template ${original}`)
  const address = addressOf(name)
  const database = await openServer(address)
  async function insert(sql: string, values?: unknown[]) {
    const { rows } = await database.run<{ id: string }>(`${sql} returning id`, values)
    return String(rows[0]?.id)
  }
  return {
    ...database,
    address,
    insert,
    foundClub: (name = 'Клуб', head = players.owner) =>
      insert('insert into clans (name, don_player_id) values ($1, $2)', [name, head]),
    async as<T>(account: string, sql: string, values: unknown[] = []) {
      const caller = { role: 'authenticated', claims: { sub: account } } as const
      const sent = values.map((value) => (value && typeof value === 'object' ? JSON.stringify(value) : value))
      return (await database.transaction((run) => run<T>(sql, sent), caller)).rows
    },
    async copy() {
      await fromOutside(`select pg_terminate_backend(pid) from pg_stat_activity where datname = '${name}'`)
      return openCopy(name)
    },
    async upgrade() {
      await database.script('delete from platform.applied_files; delete from app.repairs')
      await prepareDatabase(database)
    },
    hush: () =>
      database.script(`do $$ declare told record; begin
        for told in select tgrelid::regclass as target, tgname from pg_trigger where tgname ~ '^(z_tell|refuse_)' loop
          execute format('alter table %s disable trigger %I', told.target, told.tgname);
        end loop; end $$`),
    async close() {
      await database.close()
      await fromOutside(`drop database ${name} with (force)`)
    },
  }
}
