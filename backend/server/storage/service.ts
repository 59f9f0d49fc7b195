import { join } from 'node:path'
import type { Run } from '../database.ts'
import { type Incoming, json, type Outgoing, Refusal, type Resources, type Service } from '../exchange.ts'
import { createContents } from './contents.ts'
import { findType } from './file-types.ts'
import { listFolder } from './list-folder.ts'
import { readUpload } from './upload.ts'

interface Bucket {
  public: boolean
  file_size_limit: number | null
  allowed_mime_types: string[] | null
}

interface StoredFile {
  id: string
  name: string
  metadata: { mimetype: string; cacheControl: string }
  updated_at: Date
}

function refuse(status: number, error: string, message: string): never {
  throw new Refusal(status, { statusCode: String(status), error, message })
}

/** The file buckets. Who may read or write a file is decided by the row rules of `storage.objects`. */
export function createStorageService({ database, settings }: Resources): Service {
  const contents = createContents(join(settings.dataDir, 'files'))

  async function findBucket(id: string) {
    const { rows } = await database.run<Bucket>(
      'select public, file_size_limit, allowed_mime_types from storage.buckets where id = $1',
      [id],
    )
    return rows[0] ?? refuse(404, 'Bucket not found', 'Bucket not found')
  }

  /** Under the caller's row rules, whose refusals get the words that screens look for. */
  async function asCaller<T>(incoming: Incoming, work: (run: Run) => Promise<T>): Promise<T> {
    try {
      return await database.transaction(work, incoming.caller)
    } catch (error) {
      const { code } = error as { code?: string }
      if (code === '42501') refuse(403, 'Unauthorized', 'new row violates row-level security policy')
      if (code === '23505') refuse(409, 'Duplicate', 'The resource already exists')
      throw error
    }
  }

  async function store(
    incoming: Incoming,
    bucketId: string,
    name: string,
    replaces: boolean,
  ): Promise<Outgoing> {
    const bucket = await findBucket(bucketId)
    const upload = await readUpload(incoming)
    if (!upload) return refuse(400, 'invalid_form', 'Could not read the file in the request')
    const { content, type: declared, cacheSeconds } = upload
    const type = findType(content, declared)
    if (content.length > (bucket.file_size_limit ?? Number.POSITIVE_INFINITY))
      refuse(413, 'Payload too large', 'The object exceeded the maximum allowed size')
    if (bucket.allowed_mime_types && !bucket.allowed_mime_types.includes(type))
      refuse(415, 'invalid_mime_type', `mime type ${type} is not supported`)
    const metadata = { size: content.length, mimetype: type, cacheControl: `max-age=${cacheSeconds}` }
    const part = await contents.stage(content)
    const id = await asCaller(incoming, async (run) => {
      const { rows } = await run<{ id: string }>(
        `insert into storage.objects (bucket_id, name, owner_id, metadata) values ($1, $2, $3, $4::jsonb)
         ${replaces ? 'on conflict (bucket_id, name) do update set metadata = excluded.metadata, updated_at = now()' : ''}
         returning id`,
        [bucketId, name, incoming.caller.claims.sub ?? null, JSON.stringify(metadata)],
      )
      const written = String(rows[0]?.id)
      await contents.settle(part, written)
      return written
    }).finally(() => contents.remove(part))
    return json(200, { Key: `${bucketId}/${name}`, Id: id })
  }

  const selectFile =
    'select id, name, metadata, updated_at from storage.objects where bucket_id = $1 and name = $2'

  async function give({ query, headers }: Incoming, file: StoredFile | undefined): Promise<Outgoing> {
    const body = file && (await contents.read(file.id))
    if (!file || !body) return refuse(404, 'not_found', 'Object not found')
    const { mimetype, cacheControl } = file.metadata
    const etag = `"${file.id}-${file.updated_at.getTime()}"`
    const shared: Record<string, string> = { 'cache-control': cacheControl, etag }
    if (headers['if-none-match'] === etag) return { status: 304, headers: shared }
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

  async function givePublic(incoming: Incoming, bucketId: string, name: string): Promise<Outgoing> {
    const bucket = await findBucket(bucketId)
    const { rows } = await database.run<StoredFile>(selectFile, [bucketId, name])
    return give(incoming, bucket.public ? rows[0] : undefined)
  }

  async function giveToCaller(incoming: Incoming, bucketId: string, name: string): Promise<Outgoing> {
    const { rows } = await asCaller(incoming, (run) => run<StoredFile>(selectFile, [bucketId, name]))
    return give(incoming, rows[0])
  }

  async function remove(incoming: Incoming, bucketId: string): Promise<Outgoing> {
    const { prefixes } = readBody(incoming)
    const { rows } = await asCaller(incoming, (run) =>
      run<{ id: string }>(
        `delete from storage.objects where bucket_id = $1 and name = any($2)
         returning id, bucket_id, name, metadata, created_at, updated_at, last_accessed_at`,
        [bucketId, Array.isArray(prefixes) ? prefixes.map(String) : []],
      ),
    )
    await Promise.all(rows.map(({ id }) => contents.remove(id)))
    return json(200, rows)
  }

  return async (incoming) => {
    const [first = '', second = '', ...rest] = readPath(incoming.path)
    if (first !== 'object') return refuse(404, 'not_found', 'There is nothing at this address')
    const { method } = incoming
    const isRead = method === 'GET' || method === 'HEAD'
    if (isRead && second === 'public') return givePublic(incoming, rest[0] ?? '', rest.slice(1).join('/'))
    if (method === 'POST' && second === 'list')
      return json(200, await asCaller(incoming, (run) => listFolder(run, rest[0] ?? '', readBody(incoming))))
    const name = rest.join('/')
    if (method === 'DELETE' && !name) return remove(incoming, second)
    if (!name || name.length > 1024) return refuse(400, 'InvalidKey', 'Invalid key')
    if (isRead) return giveToCaller(incoming, second, name)
    if (method === 'POST') return store(incoming, second, name, incoming.headers['x-upsert'] === 'true')
    if (method === 'PUT') return store(incoming, second, name, true)
    return refuse(405, 'not_allowed', `${method} is not possible here`)
  }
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
