import { join } from 'node:path'
import type { Database, Run } from '../database/database.ts'
import {
  type Incoming,
  json,
  type Outgoing,
  Refusal,
  type Resources,
  type Service,
} from '../http/exchange.ts'
import { createFairQueue } from '../limits/fair-queue.ts'
import { askerOf } from '../limits/peers.ts'
import { blankMetadata } from './blank-metadata.ts'
import { createChanges } from './changes.ts'
import { createContents } from './contents.ts'
import { listFolder } from './list-folder.ts'
import { refuse } from './refuse.ts'
import { createStoring } from './store-file.ts'
import { Unreadable } from './upload.ts'

interface StoredFile {
  name: string
  version: string
  metadata: { mimetype: string; cacheControl: string }
}

/** What the hosted store takes in a name. */
const TAKEN_NAME = /^[\w/!.*'() &$@=;:+,?-]{1,1024}$/

/** A cache between here and the browsers asks again after so long: what is deleted is soon gone there, too. */
const SHARED_SECONDS = 60

/** The file buckets. Who may read or write a file is decided by the row rules of `storage.objects`. */
export async function createStorageService(resources: Resources): Promise<Service> {
  const { settings } = resources
  const database = withQueue(resources.database)
  const contents = createContents(join(settings.dataDir, 'files'))
  const changeFiles = await createChanges(database, contents)
  await tellOfMissing()
  contents.touchUpEarlier(blankMetadata).catch((error) => console.error('[Storage] Earlier photos:', error))

  /** A copy of the data folder may have come back in part. */
  async function tellOfMissing() {
    const { rows } = await database.run<{ version: string }>('select version from storage.objects')
    const missing = await contents.countMissing(rows.map(({ version }) => version))
    if (missing)
      console.warn(
        `[Storage] ${missing} of ${rows.length} files are missing: pages go without these pictures until "files" is copied back into ${settings.dataDir}`,
      )
  }

  const store = createStoring(database, contents, changeFiles)

  const selectFile = 'select name, version, metadata from storage.objects where bucket_id = $1 and name = $2'
  const selectPublic = `${selectFile} and exists (select from storage.buckets where id = $1 and public)`

  async function give(
    { query, headers }: Incoming,
    find: () => Promise<StoredFile | undefined>,
  ): Promise<Outgoing> {
    let file = await find()
    const isKnown = file && headers['if-none-match'] === `"${file.version}"`
    let body = file && !isKnown && (await contents.open(file.version))
    // Its row may have got a new content in between.
    if (file && !isKnown && !body) {
      file = await find()
      body = file && (await contents.open(file.version))
    }
    if (!file) return refuse(404, 'not_found', 'Object not found')
    const { mimetype, cacheControl } = file.metadata
    const shared: Record<string, string> = {
      'cache-control': `${cacheControl}, s-maxage=${SHARED_SECONDS}`,
      etag: `"${file.version}"`,
    }
    if (isKnown) return { status: 304, headers: shared }
    if (!body) return refuse(404, 'not_found', 'Object not found')
    const saveAs = query.get('download')
    if (saveAs !== null) {
      const name = encodeURIComponent(saveAs || String(file.name.split('/').at(-1)))
      shared['content-disposition'] = `attachment; filename*=UTF-8''${name}`
    }
    return {
      status: 200,
      headers: {
        ...shared,
        'content-type': mimetype,
        'accept-ranges': 'bytes',
        // Files share their address with the application, so none may act in its name.
        'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        'x-content-type-options': 'nosniff',
      },
      body,
    }
  }

  function givePublic(incoming: Incoming, bucketId: string, name: string): Promise<Outgoing> {
    return give(
      incoming,
      async () => (await database.run<StoredFile>(selectPublic, [bucketId, name])).rows[0],
    )
  }

  async function giveToCaller(incoming: Incoming, bucketId: string, name: string): Promise<Outgoing> {
    const find = (run: Run) => run<StoredFile>(selectFile, [bucketId, name])
    return give(incoming, async () => (await database.transaction(find, incoming.caller)).rows[0])
  }

  async function remove(incoming: Incoming, bucketId: string): Promise<Outgoing> {
    const { prefixes } = readBody(incoming)
    const removed = await changeFiles(incoming.caller, [], async (run) => {
      const { rows } = await run<{ version: string }>(
        `delete from storage.objects where bucket_id = $1 and name = any($2)
         returning id, bucket_id, name, version, metadata, created_at, updated_at, last_accessed_at`,
        [bucketId, Array.isArray(prefixes) ? prefixes.map(String) : []],
      )
      return { value: rows, outdated: rows.map((row) => row.version) }
    })
    return json(200, removed)
  }

  async function answer(incoming: Incoming): Promise<Outgoing> {
    const { method, caller } = incoming
    const [first = '', second = '', ...rest] = readPath(incoming.path)
    if (first !== 'object') return refuse(404, 'not_found', 'There is nothing at this address')
    const isRead = method === 'GET' || method === 'HEAD'
    if (isRead && second === 'public') return givePublic(incoming, rest[0] ?? '', rest.slice(1).join('/'))
    if (method === 'POST' && second === 'list') {
      const list = (run: Run) => listFolder(run, rest[0] ?? '', readBody(incoming))
      return json(200, await database.transaction(list, caller))
    }
    const name = rest.join('/')
    if (method === 'DELETE' && !name) return remove(incoming, second)
    if (isRead) return giveToCaller(incoming, second, name)
    if (method !== 'POST' && method !== 'PUT')
      return refuse(405, 'not_allowed', `${method} is not possible here`)
    if (!TAKEN_NAME.test(name)) return refuse(400, 'InvalidKey', `Invalid key: ${name}`)
    const replaces = method === 'PUT' || incoming.headers['x-upsert'] === 'true'
    return store(incoming, { bucketId: second, name, replaces })
  }

  return (incoming) => answer(incoming).catch(sayWhy)
}

/** Files come this way; lists and removals are JSON. */
export const isUpload = (method: string, path: string) =>
  (method === 'POST' || method === 'PUT') && !path.startsWith('object/list/')

/** Files leave most connections to the tables. */
const AT_A_TIME = { each: 2, line: 4, all: 6 }

function withQueue(database: Database): Database {
  const queue = createFairQueue(AT_A_TIME)
  return {
    ...database,
    transaction: (work, caller) =>
      queue(caller ? askerOf(caller) : {}, () => database.transaction(work, caller)),
  }
}

/** The refusals of the row rules and of the disk, in the words that the client expects. */
function sayWhy(error: Error & { code?: string }): never {
  if (error.code === '42501') refuse(403, 'Unauthorized', 'new row violates row-level security policy')
  if (error.code === 'PT429') refuse(429, 'too_many_requests', error.message)
  if (error.code === '23505') refuse(409, 'Duplicate', 'The resource already exists')
  if (error instanceof Unreadable) refuse(400, 'invalid_form', 'Could not read the file in the request')
  if (error.code === 'ENOSPC') {
    console.error('[Storage] the disk is full')
    throw new Refusal(503, {
      statusCode: '503',
      error: 'disk_full',
      message: 'The disk of the server is full',
    })
  }
  throw error
}

function readPath(path: string): string[] {
  try {
    const parts = path.split('/').map(decodeURIComponent)
    if (parts.every((part) => part && !part.includes('\0'))) return parts
  } catch {}
  return refuse(400, 'InvalidKey', 'Invalid key')
}

function readBody({ body }: Incoming): Record<string, unknown> {
  try {
    return JSON.parse(body.toString()) ?? {}
  } catch {
    return refuse(400, 'invalid_json', 'Could not read the request body as JSON')
  }
}
