/*
 * Reads fiscal receipts page by page and puts a refused one back in the queue. Sending again only
 * sets the record to pending and clears its last try; it doesn't call the service itself.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readPage } from '@/core/backend/read-page.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows } from '@/core/writing/write.ts'

export const RECEIPTS_KEY = ['fiscal receipts']
/**
 * The reader and the pager both use this size; were they to differ, the page numbers wouldn't
 * match the rows.
 */
export const PAGE = 30

const readReceipts = (page: number) =>
  readPage(
    backendClient
      .from('fiscal_receipts')
      .select('id, number, amount, is_test, status, problem, document, link, created_at', { count: 'exact' })
      .order('number', { ascending: false }),
    page,
    PAGE,
  )

/**
 * Derived from the query, so a column added to or removed from `select` changes this type too.
 */
export type FiscalReceipt = Awaited<ReturnType<typeof readReceipts>>['rows'][number]

/** The receipts of what players have paid, the newest first. */
export const useReceipts = (page: number) =>
  useLiveQuery({
    queryKey: [...RECEIPTS_KEY, page],
    // The page is part of the key, so each page is cached apart. `keepPreviousData` leaves the
    // former rows in view while the next page loads.
    queryFn: () => readReceipts(page),
    placeholderData: keepPreviousData,
    follows: 'integrations:receipts:record',
  })

/** What the service has refused goes to it once more. */
export const sendAgain = ({ id }: FiscalReceipt) =>
  changedRows(
    backendClient.from('fiscal_receipts').update({ status: 'pending', tried_at: null }).eq('id', id),
  )

/**
 * The keys are the stored status values; the receipt rows look up their badge here without a
 * fallback.
 */
export const RECEIPT_STATUSES = {
  fiscal: { label: 'Фискализирован', color: 'live' },
  sent: { label: 'Отправлен', color: 'blue' },
  pending: { label: 'Ожидает', color: 'accent' },
  error: { label: 'Ошибка', color: 'danger' },
}
