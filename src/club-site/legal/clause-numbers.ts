/** How one level of a Word list is numbered. */
export interface ListLevel {
  start: number
  /** Word's name: «decimal», «russianLower». */
  format: string
  /** What stands before the clause; «%1.%2.» are the numbers of the first two levels. */
  text: string
  /** All numbers are digits here, whatever their own levels say. */
  isDecimal: boolean
}

export interface NumberedList {
  /** Lists that share this go on counting together. */
  series: string
  levels: readonly ListLevel[]
  /** Levels that begin anew with this list, and their first numbers. */
  restarts: readonly (readonly [level: number, start: number])[]
}

const LATIN = 'abcdefghijklmnopqrstuvwxyz'
/** Word leaves out those that could be mistaken. */
const RUSSIAN = 'абвгдежзиклмнопрстуфхцчшщыэюя'
const ROMAN: [number, string][] = [
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
]

const toLetters = (number: number, alphabet: string) =>
  (alphabet[(number - 1) % alphabet.length] ?? '').repeat(Math.ceil(number / alphabet.length))

function toRoman(number: number): string {
  const [value, sign] = ROMAN.find(([value]) => value <= number) ?? [number, '']
  return sign && sign + toRoman(number - value)
}

function writeNumber(number: number, format: string): string {
  if (format.endsWith('Letter')) return toLetters(number, LATIN)
  if (format.startsWith('russian')) return toLetters(number, RUSSIAN)
  if (format.endsWith('Roman')) return toRoman(number)
  return format === 'decimalZero' ? String(number).padStart(2, '0') : String(number)
}

/** Tells the number of each clause, asked in the order in which they stand; empty for one that has none. */
export function createNumbering(lists: ReadonlyMap<string, NumberedList>) {
  const counts = new Map<string, number[]>()
  const begun = new Set<string>()
  return (id: string, level: number): string => {
    const list = lists.get(id)
    const own = list?.levels[level]
    if (!list || !own) return ''
    const count = counts.get(list.series) ?? []
    counts.set(list.series, count)
    if (!begun.has(id)) for (const [at, start] of list.restarts) count[at] = start - 1
    begun.add(id)
    for (let above = 0; above < level; above++) count[above] ??= list.levels[above]?.start ?? 1
    count[level] = (count[level] ?? own.start - 1) + 1
    count.length = level + 1
    return own.text.replace(/%(\d)/g, (_, place: string) => {
      const at = Number(place) - 1
      const format = own.isDecimal ? 'decimal' : (list.levels[at]?.format ?? 'decimal')
      const number = writeNumber(count[at] ?? 1, format)
      return /^upper|Upper$/.test(format) ? number.toUpperCase() : number
    })
  }
}
