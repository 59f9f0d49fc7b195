/*
 * Finds out, with requests from the browser, how well the backend's data is guarded.
 * `loadSecurityData` gathers a snapshot for the figures, from which the risk score and the list of
 * protections are derived. `runSecurityScan` asks anew, step by step, and reports its progress.
 * Both judge a table through `countRows`, which tells a refusal from a failure to get an answer.
 */
import type { Session } from '@supabase/auth-js'
import { readSession } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { fetchAsVisitor } from '@/core/backend/callers.ts'
import { BACKEND_URL } from '@/core/site/settings.ts'
import { isRefusal } from '@/core/writing/write.ts'
import { counted } from '@/ui/text/format.ts'

/**
 * The last entry is left out of the scan, so a table added at the end changes which one that is.
 */
const MONITORED_TABLES = [
  'players',
  'tournaments',
  'cms_content',
  'cms_gallery',
  'clans',
  'game_results',
  'blind_levels',
] as const

type MonitoredTable = (typeof MONITORED_TABLES)[number]

interface TableAccess {
  name: MonitoredTable
  /** `unreachable` says nothing about its protection. */
  access: 'open' | 'refused' | 'unreachable'
  /**
   * 0 as well when the table was refused or couldn't be reached, so read it together with
   * `access`.
   */
  rows: number
}

/** How many rows of a table this account may see. */
async function countRows(name: MonitoredTable): Promise<TableAccess> {
  // `head` asks for the count alone, without transferring any rows.
  const { count, error } = await backendClient.from(name).select('id', { count: 'exact', head: true })
  const access = error ? (isRefusal(error) ? 'refused' : 'unreachable') : 'open'
  return { name, access, rows: count ?? 0 }
}

/** Whom administrators have barred from playing: of all that they do, this alone is written down with their names. */
async function countAdminActions() {
  // An error isn't looked at: without a count the figure is 0, and the rest of the snapshot still
  // loads.
  const { count } = await backendClient.from('poker_bans').select('id', { count: 'exact', head: true })
  return count ?? 0
}

/** Whether a visitor is refused what only the backend's functions may read. Without an answer nothing is known. */
async function isClosedToVisitors(): Promise<boolean> {
  // Asked as a visitor and not with the administrator's own session, whose rights would say
  // nothing about what strangers may read.
  const { ok, status } = await fetchAsVisitor(`${BACKEND_URL}/rest/v1/cms_integration_keys?limit=1`)
  // 401 and 403 are refusals and thus an answer. Something like a 500 proves neither case, so it
  // throws and the whole snapshot fails instead of showing a guess.
  if (!ok && status !== 401 && status !== 403) throw new Error(`The backend answered ${status}`)
  return !ok
}

export const RECORDS = ['запись', 'записи', 'записей'] as const

export async function loadSecurityData() {
  // The results are unpacked by position: the three single requests must stay in this order, and
  // the tables come last, where the rest pattern collects them.
  const [session, isProtected, adminActions, ...tables] = await Promise.all([
    readSession(),
    isClosedToVisitors(),
    countAdminActions(),
    ...MONITORED_TABLES.map(countRows),
  ])
  return { session, isProtected, adminActions, tables, riskScore: riskScoreOf(session, isProtected) }
}

export type SecurityData = Awaited<ReturnType<typeof loadSecurityData>>

const UNPROTECTED = 40
const NOBODY = 20

/**
 * Four scores are possible: 0, 20 without a session, 40 without protection, and 60 when both are
 * lacking.
 */
const riskScoreOf = (session: Session | null, isProtected: boolean) =>
  (isProtected ? 0 : UNPROTECTED) + (session ? 0 : NOBODY)

export function riskLevel(score: number) {
  // So 0 is low, 20 and 40 are medium, and 60 is high. The lower limit is `NOBODY` itself, which
  // makes a missing session alone enough for medium.
  if (score < NOBODY) return { label: 'Низкий', color: 'live' }
  return score < 50 ? { label: 'Средний', color: 'warning' } : { label: 'Высокий', color: 'danger' }
}

export interface ScanResult {
  check: string
  status: 'ok' | 'warn' | 'error'
  detail: string
}

const isEncrypted = () => location.protocol === 'https:'

function describeAccess({ name, access, rows }: TableAccess): ScanResult {
  const check = `Таблица ${name}`
  if (access === 'unreachable') return { check, status: 'error', detail: 'Не удалось подключиться' }
  if (access === 'refused') return { check, status: 'ok', detail: 'RLS активен — доступ ограничен' }
  // Row level security can hide rows without raising an error, so a count of 0 can't tell an empty
  // table from a hidden one, and the text names both.
  return {
    check,
    status: 'ok',
    detail: rows ? `${counted(rows, RECORDS)} (доступ как админ)` : 'Пусто или заблокировано RLS',
  }
}

/** Nine checks, one after another; `onProgress` hears how far it is, in per cent. */
export async function runSecurityScan(onProgress: (percent: number) => void): Promise<ScanResult[]> {
  const session = await readSession()
  const results: ScanResult[] = [
    session
      ? { check: 'Аутентификация', status: 'ok', detail: `Авторизован: ${session.user.email}` }
      : { check: 'Аутентификация', status: 'warn', detail: 'Нет активной сессии' },
  ]
  // Six of the seven tables; with sign-in, HTTPS and the connection that makes the nine checks.
  const scanned = MONITORED_TABLES.slice(0, -1)
  // Each table is awaited before the next is asked, so the results keep their order and the
  // progress moves in even steps.
  for (const [index, name] of scanned.entries()) {
    results.push(describeAccess(await countRows(name)))
    // The tables take up the first 80 per cent: after the third of six the bar stands at 3 / 6 *
    // 80 = 40.
    onProgress(((index + 1) / scanned.length) * 80)
  }
  results.push(
    isEncrypted()
      ? { check: 'SSL/TLS', status: 'ok', detail: 'HTTPS активен' }
      : { check: 'SSL/TLS', status: 'warn', detail: 'Сайт работает по HTTP — небезопасно' },
  )
  // A refusal counts as reachable too, since the backend had to answer in order to refuse.
  const isReachable = (await countRows('players')).access !== 'unreachable'
  results.push(
    isReachable
      ? { check: 'Подключение к БД', status: 'ok', detail: 'Бэкенд доступен и отвечает' }
      : { check: 'Подключение к БД', status: 'error', detail: 'Нет подключения к базе данных' },
  )
  onProgress(100)
  return results
}

/** What protects the data right now. */
export const protectionsOf = ({ session, isProtected, tables }: SecurityData) => {
  // One table that answered, even with a refusal, is enough.
  const isAnswering = tables.some(({ access }) => access !== 'unreachable')
  return [
    { name: 'SSL/TLS', isGood: isEncrypted(), text: isEncrypted() ? 'Активно' : 'HTTP!' },
    { name: 'Аутентификация', isGood: Boolean(session), text: session ? 'Активно' : 'Нет сессии' },
    { name: 'RLS политики', isGood: isProtected, text: isProtected ? 'Активны' : 'Проверьте' },
    {
      name: 'База данных',
      isGood: isAnswering,
      text: isAnswering ? counted(tables.length, ['таблица', 'таблицы', 'таблиц']) : 'Нет связи',
    },
  ]
}
