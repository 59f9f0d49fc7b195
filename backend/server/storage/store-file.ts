import type { Database, Run } from '../database/database.ts'
import { type Incoming, json, type Outgoing } from '../http/exchange.ts'
import { askerOf } from '../limits/peers.ts'
import { createShares, type Holder } from '../limits/shares.ts'
import { blankMetadata } from './blank-metadata.ts'
import type { ChangeFiles } from './changes.ts'
import type { Contents } from './contents.ts'
import { findType } from './file-types.ts'
import { refuse } from './refuse.ts'
import { readUpload } from './upload.ts'

interface Bucket {
  file_size_limit: number | null
  allowed_mime_types: string[] | null
}

interface Place {
  bucketId: string
  name: string
  /** Whether a file that is there already gives way. */
  replaces: boolean
}

/** What a form needs around its file. */
const ENVELOPE_BYTES = 2000

const REPLACE = `on conflict (bucket_id, name) do update
  set version = excluded.version, replaced = objects.version, metadata = excluded.metadata, updated_at = now()`

/** Of one line: whether a day has room for them all shows only once they are here. Whoever sends the most gives way. */
const MOST_UNDER_WAY = 500_000_000

/** Takes back what was only done to hear whether it is allowed. */
class OnlyTried extends Error {}

const refuseSize = () => refuse(413, 'Payload too large', 'The object exceeded the maximum allowed size')

/** Writes an uploaded file as it arrives, and keeps it if the row rules and the bucket take it. */
export function createStoring(database: Database, contents: Contents, changeFiles: ChangeFiles) {
  const underWay = createShares<Holder & Pick<Incoming, 'source'>>(MOST_UNDER_WAY, ({ source }) =>
    source?.destroy(),
  )

  async function findBucket(id: string) {
    const { rows } = await database.run<Bucket>(
      'select file_size_limit, allowed_mime_types from storage.buckets where id = $1',
      [id],
    )
    return rows[0] ?? refuse(404, 'Bucket not found', 'Bucket not found')
  }

  return async (incoming: Incoming, { bucketId, name, replaces }: Place): Promise<Outgoing> => {
    const { caller, headers } = incoming
    const bucket = await findBucket(bucketId)
    const most = bucket.file_size_limit ?? Number.POSITIVE_INFINITY
    const addRow = (run: Run, version: string, metadata: object) =>
      run<{ id: string; replaced: string | null }>(
        `insert into storage.objects (bucket_id, name, version, owner_id, metadata)
         values ($1, $2, $3, $4, $5::jsonb) ${replaces ? REPLACE : ''} returning id, replaced`,
        [bucketId, name, version, caller.claims.sub ?? null, JSON.stringify(metadata)],
      )

    // What won't be taken needn't arrive and be written first.
    const announced = Math.max(0, Number(headers['content-length'] ?? most) - ENVELOPE_BYTES)
    if (announced > most) refuseSize()
    await database
      .transaction(async (run) => {
        await addRow(run, '', { size: announced })
        throw new OnlyTried()
      }, caller)
      .catch((error) => {
        if (!(error instanceof OnlyTried)) throw error
      })

    const upload = readUpload(incoming)
    const measured = { size: 0, beginning: Buffer.alloc(0) }
    const { line = '', account = null } = askerOf(caller)
    const sender = { line, account, source: incoming.source }
    if (!underWay.add(sender, announced)) refuse(429, 'too_many_requests', 'Too many files at a time')
    const version = await contents
      .add(measure(upload.content, most, measured))
      .finally(() => underWay.remove(sender))
    const type = findType(measured.beginning, upload.type)
    if (bucket.allowed_mime_types && !bucket.allowed_mime_types.includes(type)) {
      await contents.remove(version)
      refuse(415, 'invalid_mime_type', `mime type ${type} is not supported`)
    }
    await contents.touchUp(version, blankMetadata)
    const metadata = {
      size: measured.size,
      mimetype: type,
      cacheControl: `max-age=${upload.cacheSeconds}`,
    }
    const id = await changeFiles(caller, [version], async (run) => {
      const { rows } = await addRow(run, version, metadata)
      return { value: rows[0]?.id, outdated: rows.flatMap((row) => row.replaced ?? []) }
    })
    return json(200, { Key: `${bucketId}/${name}`, Id: id })
  }
}

/** Passes the pieces on, counts them, and keeps what tells a file's type. */
async function* measure(
  pieces: AsyncIterable<Buffer>,
  most: number,
  measured: { size: number; beginning: Buffer },
) {
  for await (const piece of pieces) {
    measured.size += piece.length
    if (measured.size > most) refuseSize()
    if (measured.beginning.length < 16)
      measured.beginning = Buffer.concat([measured.beginning, piece.subarray(0, 16)])
    yield piece
  }
}
