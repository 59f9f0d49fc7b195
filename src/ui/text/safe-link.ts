const SAFE_SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:'])

/**
 * A stored address as a link target; anything that could run or lead elsewhere gives nothing. With the address of
 * a page, links from there are understood, too.
 */
export function safeLink(address: string | null | undefined, page?: string): string | undefined {
  if (!address) return undefined
  try {
    const url = new URL(address.trim(), page)
    return SAFE_SCHEMES.has(url.protocol) ? url.href : undefined
  } catch {
    return undefined
  }
}
