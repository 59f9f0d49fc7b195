import type { Incoming } from '../exchange.ts'
import type { InsertOptions } from './build-sql.ts'
import { refusal } from './errors.ts'
import type { Query } from './parse-query.ts'

/** What a request asks for in its headers, beside its address. */
export interface Wishes {
  rows: boolean
  total: boolean
  /** One object in place of a list; any other number of rows is an error. */
  single: boolean
  duplicates: InsertOptions['duplicates']
  standards: boolean
}

export function splitPath(path: string): string[] {
  try {
    return path.split('/').map(decodeURIComponent)
  } catch {
    throw refusal(400, 'PGRST125', 'Invalid path in the address')
  }
}

export function readWishes({ method, headers }: Incoming): Wishes {
  const preferred = String(headers.prefer ?? '')
  const isRead = method === 'GET' || method === 'HEAD'
  const duplicates = /resolution=(merge|ignore)-duplicates/.exec(preferred)?.[1]
  const single = String(headers.accept ?? '').includes('application/vnd.pgrst.object+json')
  return {
    rows: isRead ? method === 'GET' : preferred.includes('return=representation'),
    // An estimate would cost a second plan; the exact number is always right.
    total: method === 'HEAD' || /count=(exact|planned|estimated)/.test(preferred),
    single,
    duplicates: duplicates === 'merge' || duplicates === 'ignore' ? duplicates : 'refuse',
    standards: preferred.includes('missing=default'),
  }
}

/** `Range: 0-24` is another way to say limit and offset. */
export function applyRange({ method, headers }: Incoming, query: Query): Query {
  const range = method === 'POST' ? null : /^(\d{1,15})-(\d{0,15})$/.exec(headers.range ?? '')
  if (!range || query.limit !== null || query.offset !== null) return query
  const first = Number(range[1])
  const limit = range[2] ? Math.max(0, Number(range[2]) - first + 1) : null
  return { ...query, offset: first, limit }
}

export function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw refusal(400, 'PGRST102', 'Empty or invalid json')
  }
}

export function sharedKeys(rows: unknown[]): string[] {
  if (rows.some((row) => typeof row !== 'object' || row === null || Array.isArray(row))) {
    throw refusal(400, 'PGRST102', 'The body must be an object or a list of objects')
  }
  const keys = Object.keys(rows[0] ?? {})
  const isSame = (row: unknown) => {
    const others = Object.keys(row as object)
    return others.length === keys.length && keys.every((key) => Object.hasOwn(row as object, key))
  }
  if (!rows.every(isSame)) throw refusal(400, 'PGRST102', 'All object keys must match')
  return keys
}

export const listNames = (text: string | null) =>
  text ? text.split(',').map((name) => name.trim().replace(/^"(.*)"$/, '$1')) : null
