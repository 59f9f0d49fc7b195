/*
 * Lists the files of a storage bucket as one flat array with full paths and sizes. A folder is
 * read page by page; entries without an id are folders and are walked the same way, siblings at
 * once. One failed request fails the whole listing.
 */
import { readAllRows } from '../backend/all-rows.ts'
import { fetchAsSignedIn } from '../backend/callers.ts'
import { BACKEND_URL } from '../site/settings.ts'
import type { FilePlace } from './upload.ts'

interface Entry {
  name: string
  /** Folders have none. */
  id: string | null
  metadata: { size?: number } | null
}

export interface StoredFile {
  bucket: FilePlace['bucket']
  path: string
  /** In bytes. */
  size: number
}

/**
 * Both ends count: from 0 to 99 asks for 100 entries. Without a fixed order, pages could repeat or
 * miss some.
 */
async function readPage(bucket: FilePlace['bucket'], folder: string, from: number, to: number) {
  const answer = await fetchAsSignedIn(`${BACKEND_URL}/storage/v1/object/list/${bucket}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      prefix: folder,
      offset: from,
      limit: to - from + 1,
      sortBy: { column: 'name', order: 'asc' },
    }),
  })
  if (!answer.ok) throw new Error(`The files of ${bucket} could not be listed: ${answer.status}`)
  return { data: (await answer.json()) as Entry[], error: null }
}

/** What lies in a folder and in those below it, except the named ones. Only administrators may ask. */
export async function listFiles(
  bucket: FilePlace['bucket'],
  without: readonly string[] = [],
  folder = '',
): Promise<StoredFile[]> {
  const entries = await readAllRows(() => ({ range: (from, to) => readPage(bucket, folder, from, to) }))
  // `without` is compared with full paths, so `b` leaves `a/b` in; a folder named there is skipped
  // with all it holds.
  const found = await Promise.all(
    entries
      .map((entry) => ({ ...entry, path: folder ? `${folder}/${entry.name}` : entry.name }))
      .filter(({ path }) => !without.includes(path))
      .map(({ id, path, metadata }) =>
        id ? [{ bucket, path, size: metadata?.size ?? 0 }] : listFiles(bucket, without, path),
      ),
  )
  return found.flat()
}
