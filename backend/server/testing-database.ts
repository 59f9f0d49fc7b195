import { createHash, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { cp, mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { makeAdministrator } from './administrator.ts'
import { hashPassword } from './auth/passwords.ts'
import { type Database, openDatabase } from './database.ts'
import { prepareDatabase, readSqlFiles } from './prepare.ts'

/**
 * Preparing a database takes seconds, copying one a fraction of that. So the first test run after a
 * change of the schema prepares a template, and each test file works on a copy of its own.
 */

const templates = fileURLToPath(new URL('../../.cache/test-databases/', import.meta.url))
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
async function nameTemplate(): Promise<string> {
  const hash = createHash('sha256').update(await readFile(fileURLToPath(import.meta.url)))
  for (const { name, sql } of await readSqlFiles()) hash.update(name).update(sql)
  return `tavrello_test_${hash.digest('hex').slice(0, 16)}`
}

async function fill(database: Database) {
  try {
    await prepareDatabase(database)
    await addMembers(database)
  } finally {
    await database.close()
  }
}

async function prepareFolder(): Promise<string> {
  const template = templates + (await nameTemplate())
  if (existsSync(template)) return template
  await mkdir(templates, { recursive: true })
  for (const old of await readdir(templates)) {
    const { mtimeMs } = await stat(templates + old)
    if (Date.now() - mtimeMs > HOUR) await rm(templates + old, { recursive: true, force: true })
  }
  // Only a finished template gets its name; of two runs that prepare one at a time, the first counts.
  const unfinished = `${template}-${randomUUID()}`
  await fill(await openDatabase({ folder: unfinished }))
  await rename(unfinished, template).catch(() => rm(unfinished, { recursive: true, force: true }))
  return template
}

async function onServer<T>(address: string, work: (database: Database) => Promise<T>): Promise<T> {
  const database = await openDatabase({ address })
  try {
    return await work(database)
  } finally {
    await database.close()
  }
}

const addressOf = (server: string, name: string) => {
  const address = new URL(server)
  address.pathname = name
  return address.href
}

async function prepareOnServer(server: string): Promise<string> {
  const template = await nameTemplate()
  const unfinished = `tavrello_new_${randomUUID().slice(0, 8)}`
  return onServer(server, async ({ run }) => {
    const { rows } = await run<{ datname: string }>(
      `select datname from pg_database where datname like 'tavrello_test_%'`,
    )
    const templates = rows.map(({ datname }) => datname)
    if (templates.includes(template)) return template
    for (const old of templates) await run(`drop database ${old}`).catch(() => {})
    await run(`create database ${unfinished}`)
    await fill(await openDatabase({ address: addressOf(server, unfinished) }))
    await run(`alter database ${unfinished} rename to ${template}`).catch(() =>
      run(`drop database ${unfinished}`),
    )
    return template
  })
}

/** With `TEST_DATABASE_URL` tests run on that PostgreSQL server, otherwise on the embedded database. */
export function prepareTemplate(): Promise<string> {
  const server = process.env.TEST_DATABASE_URL
  return server ? prepareOnServer(server) : prepareFolder()
}

export interface TestDatabase extends Database {
  /** Adds a row and gives its id. */
  insert(sql: string, values?: unknown[]): Promise<string>
  /** One statement on behalf of an account, under its row rules. Lists and objects are sent as JSON. */
  as<T = Record<string, unknown>>(account: string, sql: string, values?: unknown[]): Promise<T[]>
}

export async function openCopy(): Promise<TestDatabase> {
  const template = await prepareTemplate()
  const server = process.env.TEST_DATABASE_URL
  const name = `tavrello_copy_${randomUUID().slice(0, 8)}`
  const place = server ? addressOf(server, name) : join(tmpdir(), name)
  if (server) await onServer(server, ({ run }) => run(`create database ${name} template ${template}`))
  else await cp(template, place, { recursive: true })
  const database = await openDatabase(server ? { address: place } : { folder: place })
  return {
    ...database,
    async insert(sql, values) {
      const { rows } = await database.run<{ id: string }>(`${sql} returning id`, values)
      return String(rows[0]?.id)
    },
    async as<T>(account: string, sql: string, values: unknown[] = []) {
      const caller = { role: 'authenticated', claims: { sub: account } } as const
      const sent = values.map((value) => (value && typeof value === 'object' ? JSON.stringify(value) : value))
      return (await database.transaction((run) => run<T>(sql, sent), caller)).rows
    },
    async close() {
      await database.close()
      if (server) await onServer(server, ({ run }) => run(`drop database ${name} with (force)`))
      else await rm(place, { recursive: true, force: true })
    },
  }
}
