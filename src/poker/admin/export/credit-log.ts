/*
 * Reads the log of credit changes and its totals. The pages on screen and the CSV rows come from
 * the same backend function with the same search and type, so the file holds what the list shows,
 * over all pages. The log and the totals both follow 'online:credits'.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readPage } from '@/core/backend/read-page.ts'
import type { CsvRow } from '@/core/files/csv.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS, PAGE } from '../queries.ts'
import { toInstant } from './datasets.ts'

/** The kinds of changes of a player's credits: what one is called, what several are, and whether it adds credits. */
export const CREDIT_TYPES = [
  { value: 'credit', label: 'Начисление', plural: 'Начисления', isGain: true },
  { value: 'debit', label: 'Списание', plural: 'Списания' },
  { value: 'win', label: 'Выигрыш', plural: 'Выигрыши', isGain: true },
  { value: 'loss', label: 'Проигрыш', plural: 'Проигрыши' },
  { value: 'buyin', label: 'Buy-in', plural: 'Buy-in' },
  { value: 'cashout', label: 'Cashout', plural: 'Cashout', isGain: true },
]

/**
 * A null type means all types. The exact count is asked for along with the rows, so that the
 * number of pages can be known from any one of them.
 */
const find = (sought: string, type: string | null) =>
  backendClient.rpc('find_credit_movements', { p_sought: sought, p_type: type }, { count: 'exact' })

const readLog = (sought: string, type: string | null, page: number) =>
  readPage(find(sought, type), page, PAGE)

/**
 * Taken from what the call returns, so the columns of the table follow the backend function's own
 * types.
 */
export type CreditMovement = Awaited<ReturnType<typeof readLog>>['rows'][number]

/** The changes of credits that fit, a page at a time, the newest first, and how many there are in all. */
export const useCreditLog = (sought: string, type: string | null, page: number) =>
  useLiveQuery({
    queryKey: ['credit movements', sought, type, page],
    // Search, type and page are all in the key, so each combination is kept apart. The previous
    // rows stay on screen until the new ones arrive.
    queryFn: () => readLog(sought, type, page),
    placeholderData: keepPreviousData,
    follows: 'online:credits',
    gatherMs: GATHER_MS,
  })

/**
 * Shares the first part of its key with the log. It can't meet a search for the word 'totals',
 * whose key has four parts.
 */
export const useCreditTotals = () =>
  useLiveQuery({
    queryKey: ['credit movements', 'totals'],
    queryFn: () => unwrap(backendClient.rpc('get_credit_totals')),
    follows: 'online:credits',
    gatherMs: GATHER_MS,
  })

/**
 * The same names as the keys in readCsvRows. The type is written there as it is stored, such as
 * 'win', not as its label, and times go through toInstant.
 */
export const CSV_COLUMNS = ['ID', 'Игрок', 'Тип', 'Сумма', 'До', 'После', 'Описание', 'Дата', 'ID игрока']

/** All that fit, however many. */
export const readCsvRows = async (sought: string, type: string | null): Promise<CsvRow[]> =>
  (await readAllRows(() => find(sought, type))).map((movement) => ({
    ID: movement.id,
    Игрок: movement.player_name,
    Тип: movement.type,
    Сумма: movement.amount,
    До: movement.balance_before,
    После: movement.balance_after,
    Описание: movement.description,
    Дата: toInstant(movement.created_at),
    'ID игрока': movement.player_id,
  }))
