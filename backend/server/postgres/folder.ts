import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { syncFolder, writeLasting } from '../data-folder.ts'
import { chooseAccount, runAs } from './account.ts'
import { findPrograms } from './programs.ts'

/**
 * A folder holds a `data` of PostgreSQL's own and the `password` of its only user. It gets its name when it
 * is whole, so one that is there but lacks something has been damaged since.
 */

const ours = ['secret', 'files', 'database']

/** Makes the database where there is none; never where there has been one. */
export async function ensureFolder(folder: string, isLasting: boolean) {
  const [parent, name] = [dirname(folder), basename(folder)]
  const beside = (await readdir(parent)).filter(
    (entry) => !entry.startsWith('.') && entry !== 'lost+found' && entry !== `${name}-new`,
  )
  if (!beside.length) return createFolder(folder, isLasting)
  const strangers = beside.filter((entry) => entry !== name && !ours.includes(entry))
  const startOver = 'To start over, without what it holds: npm run reset'
  if (beside.includes(name)) {
    const needed = ['password', 'data/PG_VERSION', 'data/global/pg_control']
    const missing = needed.filter((file) => !existsSync(join(folder, file)))
    if (!missing.length) return
    throw new Error(`${folder} has lost ${missing.join(', ')}. Put it back from a copy. ${startOver}`)
  }
  if (strangers.length)
    throw new Error(`${parent} holds ${strangers[0]}, which is not ours. Name an empty folder in DATA_DIR`)
  if (beside.includes('database')) {
    throw new Error(
      `${parent} is the data folder of an earlier Tavrello, whose database this one cannot read and leaves as it is. ` +
        `Name another folder in DATA_DIR. ${startOver}`,
    )
  }
  throw new Error(`${parent} has lost its database. Put ${name} back from a copy. ${startOver}`)
}

async function createFolder(folder: string, isLasting: boolean) {
  const unfinished = `${folder}-new`
  await rm(unfinished, { recursive: true, force: true })
  await mkdir(unfinished, { recursive: true, mode: 0o700 })
  const password = join(unfinished, 'password')
  await writeLasting(password, randomBytes(24).toString('base64url'))
  const { initdb } = await findPrograms()
  const options = [
    ...['--pgdata', join(unfinished, 'data'), '--username', 'postgres', '--pwfile', password],
    ...['--auth', 'scram-sha-256', '--encoding', 'UTF8', '--locale', 'C', '--data-checksums'],
    // Sorts names as people do, the same way on every system.
    ...['--locale-provider', 'icu', '--icu-locale', 'und'],
    ...(isLasting ? [] : ['--no-sync', '--wal-segsize', '1']),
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
    throw new Error(`No database could be made in ${folder}: ${explain(said.split('\n'))}`)
  }
  await syncFolder(unfinished)
  await rename(unfinished, folder)
  await syncFolder(dirname(folder))
}

export const readVersion = async (folder: string) =>
  Number(await readFile(join(folder, 'data/PG_VERSION'), 'utf8'))

/** The reason that a program gave, for whoever started the server. */
export function explain(lines: string[]): string {
  if (lines.some((line) => /No space left|free disk space/.test(line))) return 'the disk is full'
  const reason = lines.findLast((line) => /FATAL|PANIC|error:/.test(line)) ?? lines.findLast(Boolean)
  return reason?.replace(/^.*(FATAL|PANIC|error): */, '') ?? 'it gave no reason'
}

export const readPassword = async (folder: string) =>
  (await readFile(join(folder, 'password'), 'utf8')).trim()
