const ONLY_RUSSIAN = 'Только номера +7 и 10 цифр после него'

interface TypedPhone {
  /** What the field makes of it. */
  shown: string
  /** As it is dialled, 79123456789, once nothing is missing. */
  phone?: string
  refusal?: string
}

/**
 * A number of +7 in whatever form it was typed, pasted or filled in. The field always shows +7, and people add their own 8
 * or +7 all the same, before it or after it. Where another number could be meant, none is read.
 */
export function readRuPhone(typed: string): TypedPhone {
  const rest = typed.replace(/\+\s*7/g, '')
  if (/^\D*\+/.test(rest)) return { shown: rest.trim(), refusal: /\d/.test(rest) ? ONLY_RUSSIAN : undefined }

  // No number that gets an SMS begins with 8 or 79. Kazakh ones begin with 7, and of eleven digits that were typed one by one
  // any may be the one too many.
  const own = typed.startsWith('+7 (') ? /^8(?=[79]|\d{10}$)|^7(?=9)/ : /^8(?=[79])|^7(?=9)|^[78](?=\d{10}$)/
  const national = rest.replace(/\D/g, '').replace(own, '')
  // Other countries write a 0 before their own numbers.
  const isForeign = national.length > 10 || national.startsWith('0')
  const [, code, first, second, third] = /^(\d{0,3})(\d{0,3})(\d{0,2})(\d*)/.exec(national) ?? []
  return {
    shown: `+7 ${code && `(${code}`}${first && `) ${first}`}${second && `-${second}`}${third && `-${third}`}`,
    phone: national.length === 10 && !isForeign ? `7${national}` : undefined,
    refusal: isForeign ? ONLY_RUSSIAN : undefined,
  }
}

/** What the field shows next. While a digit is put right in the middle, nothing moves under the cursor. */
export const followTyping = (typed: string, cursor: number) =>
  /\d/.test(typed.slice(cursor).replace('+7', '')) ? typed : readRuPhone(typed).shown
