import { HIDDEN_CARD } from '../../protocol.ts'

// Reads values that servers write in different ways. Undefined: the value can't be read, and counts as missing.

export type Source = Readonly<Record<string, unknown>>
export type Read<T> = (value: unknown) => T | undefined

export const isSource = (value: unknown): value is Source =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const number: Read<number> = (value) => {
  if (typeof value !== 'number' && (typeof value !== 'string' || !value.trim())) return undefined
  return Number.isFinite(Number(value)) ? Number(value) : undefined
}

export const text: Read<string> = (value) =>
  typeof value === 'number' ? String(value) : (typeof value === 'string' && value) || undefined

export const flag: Read<boolean> = (value) => {
  const word = String(value).trim().toLowerCase()
  if (typeof value === 'number') return value === 1
  return word === 'true' || word === '1' || (word === 'false' || word === '0' ? false : undefined)
}

const FIRST_MILLISECONDS = 10 ** 12

/** Milliseconds since 1970, also from seconds or a written date. */
export const moment: Read<number> = (value) => {
  const told = number(value)
  if (told !== undefined) return told < FIRST_MILLISECONDS ? told * 1000 : told
  return typeof value === 'string' ? number(Date.parse(value.trim())) : undefined
}

/** Spells a card as `Th`, also from `10H`, and a hidden one always alike; anything else stays as it is. */
export function normalizeCardCode(code: string): string {
  const card = code.trim()
  if (!card || card.includes('?') || card.toUpperCase() === 'XX') return HIDDEN_CARD
  const [, rank = '', suit = ''] = /^(10|[2-9tjqka])([cdhs])$/i.exec(card) ?? []
  return rank ? `${rank === '10' ? 'T' : rank.toUpperCase()}${suit.toLowerCase()}` : card
}

export const cards: Read<string[]> = (value) =>
  Array.isArray(value) ? value.filter((card) => typeof card === 'string').map(normalizeCardCode) : undefined

/** A single value counts as a list of one. */
export const listOf =
  <T>(read: Read<T>): Read<T[]> =>
  (value) =>
    value === undefined || value === null
      ? undefined
      : (Array.isArray(value) ? value : [value]).map(read).filter((entry) => entry !== undefined)

/** In place of a default: without this member the whole record can't be read. */
export const NEEDED = Symbol('needed')
/** How a member is read, its default, and the other names that it may have. */
type Field<T> = readonly [read: Read<T>, otherwise: T | typeof NEEDED, ...names: string[]]
export type Fields<T> = { readonly [Name in keyof T]-?: Field<T[Name]> }

/** The members that are there, by their own names; where nothing is the default, null says so. */
export const membersOf =
  <T>(fields: Fields<T>) =>
  (told: Source): Partial<T> =>
    Object.fromEntries(
      Object.entries<Field<unknown>>(fields).flatMap(([name, [read, otherwise, ...names]]) => {
        const values = [name, ...names].map((one) => told[one])
        const value = values.map(read).find((one) => one !== undefined)
        if (value !== undefined) return [[name, value]]
        return otherwise === null && values.includes(null) ? [[name, null]] : []
      }),
    ) as Partial<T>

export const shape =
  <T>(fields: Fields<T>): Read<T> =>
  (value) => {
    if (!isSource(value)) return undefined
    const told: Source = membersOf(fields)(value)
    const all = Object.entries<Field<unknown>>(fields).map(([name, [, otherwise]]) => [
      name,
      name in told ? told[name] : otherwise,
    ])
    return all.some(([, member]) => member === NEEDED) ? undefined : (Object.fromEntries(all) as T)
  }

/** Every member in the spelling of the protocol: `seat_number` is `seatNumber`. */
export function toCamelCase(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(toCamelCase)
  if (!isSource(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [
      name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase()),
      toCamelCase(member),
    ]),
  )
}
