import { fetchAsSignedIn } from '../backend/callers.ts'
import { createLogger } from '../logger.ts'
import { BACKEND_URL } from '../site/settings.ts'
import type { FilePlace } from './upload.ts'

const log = createLogger('Files')

/**
 * Removes a file that nothing shows any more, if the address is one of that place: what was typed by hand may
 * name anything. Never throws: a file that stays does no harm.
 */
export async function deleteFile(address: string, { bucket, folder }: FilePlace): Promise<void> {
  const [, path] = address.split(`/storage/v1/object/public/${bucket}/`)
  const name = decodeURI(path?.split('?')[0] ?? '')
  if (!name.startsWith(`${folder}/`) || name.includes('..')) return
  try {
    const answer = await fetchAsSignedIn(`${BACKEND_URL}/storage/v1/object/${bucket}`, {
      method: 'DELETE',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ prefixes: [name] }),
    })
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
  } catch (error) {
    log.error('Error removing file from storage:', error)
  }
}
