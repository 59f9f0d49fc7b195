import { safeLink } from '@/ui/text/safe-link.ts'
import { withoutUnseen } from '@/ui/text/unseen-signs.ts'

// Each of these reads what people type as a contact, and gives where pressing it leads: nothing where it can't work.

/**
 * The first number of a text as it is dialled from everywhere. Russian ones are typed with 8, with 7 or without
 * either.
 */
function readNumber(typed: string): string | undefined {
  const [number = ''] = /\+?\d[\d\s().\-–]*/.exec(typed) ?? []
  const digits = number.replace(/\D/g, '')
  if (digits.length < 10 || digits.length > 15) return undefined
  return number.startsWith('+') ? digits : digits.replace(/^8?(?=\d{10}$)/, '7')
}

export function readPhone(typed: string) {
  const number = readNumber(typed)
  return number && `tel:+${number}`
}

export function readEmail(typed: string) {
  const email = withoutUnseen(typed)
  return /^[^\s@,;]+@[^\s@,;]+\.[^\s@,;]+$/.test(email) ? `mailto:${email}` : undefined
}

export function readSite(typed: string): string | undefined {
  const link = safeLink(typed)
  return link && new URL(link).hostname.includes('.') ? link : undefined
}

/** «https://t.me/club», or without its beginning. */
const isAddress = (typed: string) => /^(https?:|([\w-]+\.)+[a-z]{2,}\/.)/i.test(typed)

/** Somebody's page in a network, by its address or by its name there. */
export const readPage = (site: string) => (typed: string) => {
  const page = typed.replace(/(^|\/)@/, '$1')
  if (isAddress(page)) return readSite(page)
  return /^[\w.]+$/.test(page) ? `${site}/${page}` : undefined
}

export function readWhatsapp(typed: string) {
  if (isAddress(typed)) return readSite(typed)
  const number = readNumber(typed)
  return number && `https://wa.me/${number}`
}
