import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { syncFolder } from '../data-folder.ts'
import { chooseAccount, runAs } from './account.ts'
import { findPrograms } from './programs.ts'

/**
 * A folder holds a `data` of PostgreSQL's own and the `password` of its only user. It gets its name when it
 * is whole, so one that is there but lacks something has been damaged since.
 */

/** What may lie beside a database that has yet to be made. */
const isHarmless = (folder: string) => (name: string) =>
  name.startsWith('.') || name === 'lost+found' || name === `${basename(folder)}-new`

/** Makes the database where there is none; never where there has been one. */
export async function ensureFolder(folder: string, isLasting: boolean) {
  if (existsSync(folder)) {
    const needed = ['password', 'data/PG_VERSION', 'data/global/pg_control']
    const missing = needed.filter((name) => !existsSync(join(folder, name)))
    if (!missing.length) return
    throw new Error(
      `The database in ${folder} is damaged: ${missing.join(', ')} is missing. ` +
        'Put that folder back from a copy; nothing in it was changed',
    )
  }
  const parent = dirname(folder)
  const others = (await readdir(parent).catch(() => [])).filter((name) => !isHarmless(folder)(name))
  if (others.includes('database')) {
    throw new Error(
      `${join(parent, 'database')} is the database of an earlier Tavrello, which this one cannot read and leaves ` +
        'as it is. Name another folder in DATA_DIR, or start over with: npm run reset',
    )
  }
  if (others.length) {
    throw new Error(
      `${parent} holds ${others.slice(0, 3).join(', ')} but no database. Put back ${basename(folder)} from a copy, ` +
        'name an empty folder in DATA_DIR, or start over with: npm run reset',
    )
  }
  await createFolder(folder, isLasting)
}

async function createFolder(folder: string, isLasting: boolean) {
  const unfinished = `${folder}-new`
  await rm(unfinished, { recursive: true, force: true })
  await mkdir(unfinished, { recursive: true, mode: 0o700 })
  const password = join(unfinished, 'password')
  await writeFile(password, randomBytes(24).toString('base64url'), { mode: 0o600 })
  const { initdb } = await findPrograms()
  const options = [
    ...['--pgdata', join(unfinished, 'data'), '--username', 'postgres', '--pwfile', password],
    ...['--auth', 'scram-sha-256', '--encoding', 'UTF8', '--locale', 'C', '--data-checksums'],
    // Sorts names as people do, the same way on every system.
    ...['--locale-provider', 'icu', '--icu-locale', 'und'],
    ...(isLasting ? [] : ['--no-sync']),
  ]
  const child = runAs(await chooseAccount(unfinished, initdb), initdb, options, {
    stdio: ['ignore', 'ignore', 'pipe'],
  })
  const [said, [code]] = await Promise.all([
    text(child.stderr as NodeJS.ReadableStream),
    once(child, 'close'),
  ])
  if (code !== 0) {
    await rm(unfinished, { recursive: true, force: true })
    throw new Error(`No database could be made in ${folder}. ${explain(said.split('\n'))}`)
  }
  await rename(unfinished, folder)
  await syncFolder(dirname(folder))
}

export const readVersion = async (folder: string) =>
  Number(await readFile(join(folder, 'data/PG_VERSION'), 'utf8'))

/** The reason in a program's own words, or in plainer ones where these are known. */
export function explain(lines: string[]): string {
  if (lines.some((line) => line.includes('No space left on device'))) return 'The disk is full'
  const reasons = lines.filter((line) => /FATAL|PANIC|error:/.test(line))
  return (reasons.at(-1) ?? lines.filter(Boolean).at(-1) ?? 'It gave no reason').replace(
    /^.*(FATAL|PANIC|error): */,
    '',
  )
}

export const readPassword = async (folder: string) =>
  (await readFile(join(folder, 'password'), 'utf8')).trim()
