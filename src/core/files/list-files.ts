import { fetchBackend } from '../backend/fetch-backend.ts'
import { buildRestHeaders, getRestToken } from '../backend/rest.ts'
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

const PAGE = 1000

/** What lies in a folder and in those below it, except the named ones. Only who keeps the place in order sees it. */
export async function listFiles(
  bucket: FilePlace['bucket'],
  without: readonly string[] = [],
  folder = '',
): Promise<StoredFile[]> {
  const answer = await fetchBackend(`${BACKEND_URL}/storage/v1/object/list/${bucket}`, {
    method: 'POST',
    headers: buildRestHeaders(getRestToken()),
    body: JSON.stringify({ prefix: folder, limit: PAGE, sortBy: { column: 'name', order: 'asc' } }),
  })
  if (!answer.ok) throw new Error(`The files of ${bucket} could not be listed: ${answer.status}`)
  const entries: Entry[] = await answer.json()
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
