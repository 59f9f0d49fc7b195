const NATIONAL_DIGITS = 10

/**
 * The digits of a phone field, which always shows +7. People type or paste their own 8 or +7 all the
 * same, before it or after it; no Russian number goes on with 9 there.
 */
export function readPhoneDigits(typed: string): string {
  const national = typed
    .replace('+7', '')
    .replace(/\D/g, '')
    .replace(/^[78](?=9)/, '')
  return `7${national.slice(0, NATIONAL_DIGITS)}`
}

/** 79123456789 → +7 (912) 345-67-89, however many of the digits there are yet. */
export function formatRuPhone(text: string): string {
  const digits = text.replace(/\D/g, '')
  if (digits.length < 2) return '+7 '
  const [, code, first, second, third] = /^[78]?(\d{0,3})(\d{0,3})(\d{0,2})(\d{0,2})/.exec(digits) ?? []
  return `+7 (${code}${first && `) ${first}`}${second && `-${second}`}${third && `-${third}`}`
}
