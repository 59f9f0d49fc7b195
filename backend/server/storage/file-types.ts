/** How the files begin that buckets take. What somebody calls a file says little about what it is. */
const beginnings: [type: string, at: number, bytes: string][] = [
  ['image/png', 0, '\x89PNG\r\n\x1a\n'],
  ['image/jpeg', 0, '\xff\xd8\xff'],
  ['image/gif', 0, 'GIF8'],
  ['image/webp', 8, 'WEBP'],
  ['image/avif', 4, 'ftypavif'],
  ['image/bmp', 0, 'BM'],
  ['application/msword', 0, '\xd0\xcf\x11\xe0'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 0, 'PK\x03\x04'],
]

/** The type by content; the declared one only for files whose content has no mark of its own. */
export function findType(content: Buffer, declared: string): string {
  const head = content.toString('latin1', 0, 16)
  const known = beginnings.find(([, at, bytes]) => head.startsWith(bytes, at))
  if (known) return known[0]
  return beginnings.some(([type]) => type === declared) ? 'application/octet-stream' : declared
}
