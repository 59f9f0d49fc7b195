const SAFE_SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:'])

const MAILBOX = /^[^\s@/:]+@[^\s@/:]+\.[^\s@/:]+$/
const SITE = /^([\p{L}\w-]+\.)+\p{L}[\p{L}\d-]+(?=[/?#:]|$)/u

/** People leave out how an address begins, and browsers would look for it beside the page. */
const withBeginning = (address: string) =>
  MAILBOX.test(address) ? `mailto:${address}` : SITE.test(address) ? `https://${address}` : address

/**
 * An address as a link target, as it was typed or stored; anything that could run or lead elsewhere gives nothing. With
 * the address of a page, links from there are understood, too.
 */
export function safeLink(address: string | null | undefined, page?: string): string | undefined {
  if (!address) return undefined
  try {
    const url = new URL(withBeginning(address.replace(/\p{Cf}/gu, '').trim()), page)
    return SAFE_SCHEMES.has(url.protocol) ? url.href : undefined
  } catch {
    return undefined
  }
}
