// What a value may look like, whatever a server calls it. Undefined: it says nothing, and the next name is tried.

export type Source = Readonly<Record<string, unknown>>
export type Read<T> = (value: unknown) => T | undefined

export const isSource = (value: unknown): value is Source =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const readNumber: Read<number> = (value) => {
  if (typeof value !== 'number' && (typeof value !== 'string' || !value.trim())) return undefined
  return Number.isFinite(Number(value)) ? Number(value) : undefined
}

export const readText: Read<string> = (value) =>
  typeof value === 'number' ? String(value) : (typeof value === 'string' && value) || undefined

export const parseFlag: Read<boolean> = (value) => {
  if (typeof value === 'boolean') return value
  if (typeof value === 'number') return value === 1
  const word = typeof value === 'string' ? value.trim().toLowerCase() : ''
  if (word === 'true' || word === '1') return true
  return word === 'false' || word === '0' ? false : undefined
}

const FIRST_MILLISECONDS = 10 ** 12

export const parseEpochMs: Read<number> = (value) => {
  const number = readNumber(value)
  if (number !== undefined) return number < FIRST_MILLISECONDS ? number * 1000 : number
  return typeof value === 'string' ? readNumber(Date.parse(value.trim())) : undefined
}

/** `Th`, however it was written; what is no card stays as it came. */
export function normalizeCardCode(code: string | null | undefined): string {
  const card = (code ?? '').trim()
  const [, rank = '', suit = ''] = /^(10|[2-9tjqka])([cdhs])$/i.exec(card) ?? []
  return rank ? `${rank === '10' ? 'T' : rank.toUpperCase()}${suit.toLowerCase()}` : card
}

export const isFaceUpCard = (card: unknown) =>
  typeof card === 'string' && /^(10|[2-9tjqka])[cdhs]$/i.test(card.trim())

export const normalizeCardList: Read<string[]> = (value) => {
  if (!Array.isArray(value)) return undefined
  const cards = value.filter((card) => typeof card === 'string').map(normalizeCardCode)
  return cards.length ? cards : undefined
}

// What each field is read from: its names, the first that says something; how it is read; what counts otherwise.

type Row<T> = readonly [names: string, read: Read<T>, otherwise: T]
export type Rows<T> = { readonly [Field in keyof T]-?: Row<T[Field]> }

/** A name with a dot lies in an object of its own. */
export const at = (source: unknown, name: string) =>
  name.split('.').reduce<unknown>((value, part) => (isSource(value) ? value[part] : undefined), source)

/** The first of these names that says something. */
export function firstOf<T>(source: unknown, names: string, read: Read<T>): T | undefined {
  for (const name of names.split(' ')) {
    const value = read(at(source, name))
    if (value !== undefined) return value
  }
  return undefined
}

export const readRows = <T>(source: unknown, rows: Rows<T>) =>
  Object.fromEntries(
    Object.entries<Row<unknown>>(rows).map(([field, [names, read, otherwise]]) => [
      field,
      firstOf(source, names, read) ?? otherwise,
    ]),
  ) as T
