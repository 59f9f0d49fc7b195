import type { Incoming } from '../http/exchange.ts'
import type { Form, InsertOptions } from './build-sql.ts'
import { refusal } from './errors.ts'
import type { Query } from './parse-query.ts'

/** What a request asks for in its headers, beside its address. */
export interface Wishes {
  rows: boolean
  total: boolean
  form: Form
  /** One object in place of a list; any other number of rows is an error. */
  single: boolean
  /** A change that concerns more rows than this must not stay. */
  mostAffected: number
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

const OBJECT = 'application/vnd.pgrst.object+json'

/** By the media type that the caller accepts. */
const answerForms = new Map<string, Pick<Wishes, 'form' | 'single'>>([
  ['*/*', { form: 'json', single: false }],
  ['application/*', { form: 'json', single: false }],
  ['application/json', { form: 'json', single: false }],
  ['application/vnd.pgrst.array+json', { form: 'json', single: false }],
  ['application/vnd.pgrst.array+json;nulls=stripped', { form: 'stripped', single: false }],
  [OBJECT, { form: 'json', single: true }],
  [`${OBJECT};nulls=stripped`, { form: 'stripped', single: true }],
  ['text/csv', { form: 'csv', single: false }],
])

function chooseForm(accepted: string) {
  for (const type of accepted.split(',')) {
    const known = type.replace(/\s|;(q|charset)=[^;]*/gi, '').toLowerCase()
    const form = answerForms.get(known)
    if (form) return form
  }
  const message = `None of these media types are available: ${accepted.slice(0, 200)}`
  throw refusal(406, 'PGRST107', message)
}

const preferences =
  /^(return=(representation|minimal|headers-only)|count=(exact|planned|estimated)|resolution=(merge|ignore)-duplicates|missing=(default|null)|handling=(strict|lenient)|tx=(commit|rollback)|max-affected=\d+)$/

function readPreferences(text: string): Map<string, string> {
  const all = text.split(',').flatMap((one) => one.trim() || [])
  const known = all.filter((one) => preferences.test(one))
  const unknown = all.filter((one) => !known.includes(one))
  if (unknown.length && known.includes('handling=strict')) {
    const message = 'Invalid preferences given with handling=strict'
    throw refusal(400, 'PGRST122', message, `Invalid preferences: ${unknown.join(', ').slice(0, 200)}`)
  }
  return new Map(known.map((one) => one.split('=') as [string, string]))
}

export function readWishes({ method, headers }: Incoming): Wishes {
  const preferred = readPreferences(String(headers.prefer ?? ''))
  const isRead = method === 'GET' || method === 'HEAD'
  const duplicates = preferred.get('resolution')?.replace('-duplicates', '')
  const most = preferred.get('handling') === 'strict' ? preferred.get('max-affected') : undefined
  return {
    ...chooseForm(headers.accept || '*/*'),
    rows: isRead ? method === 'GET' : preferred.get('return') === 'representation',
    // An estimate would cost a second plan; the exact number is always right.
    total: method === 'HEAD' || preferred.has('count'),
    mostAffected: most === undefined ? Number.POSITIVE_INFINITY : Number(most),
    duplicates: duplicates === 'merge' || duplicates === 'ignore' ? duplicates : 'refuse',
    standards: preferred.get('missing') === 'default',
  }
}

/** Only what lies in `public` is offered, and only JSON is read. */
export function checkKind({ method, headers }: Incoming) {
  const isRead = method === 'GET' || method === 'HEAD'
  const schema = headers[isRead ? 'accept-profile' : 'content-profile'] ?? 'public'
  if (schema !== 'public') throw refusal(406, 'PGRST106', 'The schema must be one of the following: public')
  const type = String(headers['content-type'] ?? 'application/json')
  if (!isRead && method !== 'DELETE' && !/^application\/json\s*(;|$)/i.test(type))
    throw refusal(400, 'PGRST102', `Content-Type not acceptable: ${type.slice(0, 70)}`)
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
