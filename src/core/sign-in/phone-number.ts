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
  const rest = typed.replace(/^[\s+78]*\(/, '').replace(/\+\s*7/g, '')
  if (/^\D*\+/.test(rest)) return { shown: rest.trim(), refusal: /\d/.test(rest) ? ONLY_RUSSIAN : undefined }

  // No number that gets an SMS begins with 87, 89 or 79. Of eleven digits after what the field has written itself, any
  // may be the one too many.
  const own = typed.startsWith('+7 (') ? /^8(?=[79])|^7(?=9)/ : /^8(?=[79])|^7(?=9)|^[78](?=\d{10}$)/
  const national = rest.replace(/\D/g, '').replace(own, '')
  const [, code, first, second, third] = /^(\d{0,3})(\d{0,3})(\d{0,2})(\d*)/.exec(national) ?? []
  return {
    shown: `+7 ${code && `(${code}`}${first && `) ${first}`}${second && `-${second}`}${third && `-${third}`}`,
    phone: national.length === 10 ? `7${national}` : undefined,
    refusal: national.length > 10 ? ONLY_RUSSIAN : undefined,
  }
}

const countDigits = (text: string) => text.replace(/\+7|\D/g, '').length

/** Where the cursor stands in it: as many digits follow as before, so that one can be put right in the middle. */
export function findCursor(shown: string, following: string): number {
  const first = '+7 ('.length
  let cursor = shown.length
  while (cursor > first && countDigits(shown.slice(cursor - 1)) <= countDigits(following)) cursor--
  return cursor
}
