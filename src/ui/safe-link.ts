const SAFE_SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:'])

/** A stored address as a link target; anything that could run or lead elsewhere gives nothing. */
export function safeLink(address: string | null | undefined): string | undefined {
  if (!address) return undefined
  try {
    const url = new URL(address.trim())
    return SAFE_SCHEMES.has(url.protocol) ? url.href : undefined
  } catch {
    return undefined
  }
}
