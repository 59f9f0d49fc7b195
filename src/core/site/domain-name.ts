/** A domain as browsers send it: «клуб.рф» goes out as xn--90ard6a.xn--p1ai. */
export const toSentDomain = (typed: string) =>
  URL.canParse(`http://${typed}`) ? new URL(`http://${typed}`).hostname : typed

/** The same as people type it. */
export const toTypedDomain = (sent: string) =>
  sent.replace(/(^|\.)xn--([a-z0-9-]+)/g, (_, before, label) => before + decodeLabel(label))

const BASE = 36
const FIRST_CODE = 128
const FIRST_BIAS = 72

/** The letters of a label in its sent form, as RFC 3492 tells. */
function decodeLabel(label: string): string {
  // Plain letters stand before the last hyphen, digits after it. Without a hyphen, as in
  // «90ard6a», end is -1: no letters, and the whole label is digits.
  const end = label.lastIndexOf('-')
  const letters = [...label.slice(0, Math.max(end, 0))]
  const digits = Array.from(label.slice(end + 1), (digit) => (Number.parseInt(digit, BASE) + 26) % BASE)
  let [place, code, bias] = [0, FIRST_CODE, FIRST_BIAS]
  while (digits.length) {
    const before = place
    for (let [weight, end] = [1, BASE]; ; end += BASE) {
      // A label cut short still ends here: the 0 is below least, which is at least 1.
      const digit = digits.shift() ?? 0
      place += digit * weight
      const least = Math.min(Math.max(end - bias, 1), 26)
      if (digit < least) break
      weight *= BASE - least
    }
    const count = letters.length + 1
    // Later letters start from a place of 1 or more, so only the first can have before at 0.
    bias = adaptBias(place - before, count, before === 0)
    // For «mnchen-3ya» place is 29 + 24 * 35 = 869 and count 7: code grows by 124 to 252, «ü», and
    // the remainder 1 puts it after «m».
    code += Math.floor(place / count)
    place %= count
    letters.splice(place, 0, String.fromCodePoint(code))
    place++
  }
  return letters.join('')
}

function adaptBias(distance: number, count: number, isFirst: boolean): number {
  let rest = Math.floor(distance / (isFirst ? 700 : 2))
  rest += Math.floor(rest / count)
  let bias = 0
  for (; rest > 455; bias += BASE) rest = Math.floor(rest / 35)
  return bias + Math.floor((BASE * rest) / (rest + 38))
}
