/** Between thousands stand all kinds of spaces, some of which don't look like one, or an apostrophe. */
const GAP = /(\d)[\s'’]+(?=\d{3}(?!\d))/g
const NUMBER = /^\s*([+\-−]?)\s*(\d+(?:[.,]\d+)?|[.,]\d+)\s*([kк](?![a-zа-яё]))?(\D*)$/i

/**
 * A number as people write it and as this product prints it: «55 000», «+1 450 ₽», «0,25», «5.5K», «12 чел.».
 * Undefined for anything else: half of what was typed is not the number that was meant.
 */
export function readNumber(typed: string | number): number | undefined {
  if (typeof typed === 'number') return Number.isFinite(typed) ? typed : undefined
  const [, sign = '', digits, thousands] = NUMBER.exec(typed.replace(GAP, '$1')) ?? []
  if (digits === undefined) return undefined
  const value = Number(digits.replace(',', '.')) * (thousands ? 1000 : 1)
  return sign && sign !== '+' ? -value : value
}

/** For chips, points and counts, which other programs write as «55,000»; a fraction is cut off. */
export function readWholeNumber(typed: string | number): number | undefined {
  const text = String(typed).replace(
    /(?:^|[^\d.,])[1-9]\d{0,2}(?:([.,])\d{3})(?:\1\d{3})*(?![\d.,])/,
    (number) => number.replace(/[.,]/g, ''),
  )
  const value = readNumber(text)
  return value === undefined ? undefined : Math.trunc(value)
}

/** The same where a text without a number counts as 0. */
export const wholeNumber = (typed: string | number) => readWholeNumber(typed) ?? 0
