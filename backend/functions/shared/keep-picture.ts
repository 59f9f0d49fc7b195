import { createHash } from 'node:crypto'
import { PICTURES } from '../../../src/core/files/file-rules.ts'
import { serviceClient } from './client.ts'
import { readOutside } from './outside.ts'

/**
 * Stores the picture that stands at an address elsewhere, and gives its own one: whose server a page loads from learns
 * who looks at it. The copy is nobody's own, for several pages may show it.
 */
export async function keepPicture(
  address: string,
  hasRoomFor: (bytes: number) => Promise<boolean>,
): Promise<string> {
  const { type, content } = await readOutside(new URL(address), PICTURES.largest)
  const ending = PICTURES.kinds[type]
  if (!ending) throw new Error(`${type || 'Something'} is no picture`)
  if (!(await hasRoomFor(content.length))) throw new Error('Enough for today')
  const name = createHash('sha256').update(content).digest('hex').slice(0, 32)
  const path = `outside/${name}.${ending}`
  const files = serviceClient().storage.from('gallery')
  const { error } = await files.upload(path, content, { contentType: type, cacheControl: '31536000' })
  // The same picture may stand at several addresses.
  if (error && !/exists|duplicate/i.test(error.message)) throw error
  const { href, pathname, protocol } = new URL(files.getPublicUrl(path).data.publicUrl)
  // Pages reach this server's own backend by whatever address they have themselves.
  return protocol === 'https:' ? href : pathname
}
