/*
 * Shows the paged history of fiscal receipts, each as a row with its status, its facts and at most
 * one action. The page number picks the query, whose answer feeds both the pager (`found`) and the
 * rows. Sending a receipt again changes its record and then reloads the receipts, so the new
 * status comes from the stored data and not from local state.
 */
import { Badge, Button } from '@mantine/core'
import { ReceiptText } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { safeLink } from '@/ui/text/safe-link.ts'
import {
  type FiscalReceipt,
  PAGE,
  RECEIPT_STATUSES,
  RECEIPTS_KEY,
  sendAgain,
  useReceipts,
} from './receipts.ts'

/**
 * Amounts are stored in hundredths of a rouble: 12345 / 100 is shown as "123.45 ₽".
 */
const KOPECKS = 100

export function FiscalReceipts() {
  const [page, turnTo] = usePage()
  const query = useReceipts(page)
  // The pager wraps the query state, so it stays in place while rows load, fail or turn out empty.
  return (
    <Card title="История фискальных чеков">
      <PagedList found={query.data?.found} size={PAGE} page={page} onPage={turnTo}>
        <QueryState
          query={query}
          failed="Не удалось загрузить чеки"
          waiting={<WaitingRows count={3} />}
          isEmpty={({ rows }) => !rows.length}
          empty={
            <EmptyState
              icon={ReceiptText}
              title="Нет чеков"
              text="Фискальные чеки появятся здесь после первых платежей"
            />
          }
        >
          {({ rows }) => (
            <RowList rows={rows}>{(receipt) => <ReceiptRow key={receipt.id} receipt={receipt} />}</RowList>
          )}
        </QueryState>
      </PagedList>
    </Card>
  )
}

function ReceiptRow({ receipt }: { receipt: FiscalReceipt }) {
  const { number, amount, is_test, status, problem, document, created_at } = receipt
  // The table must have an entry for the receipt's status: destructuring a missing one would throw
  // while the row renders.
  const { label, color } = RECEIPT_STATUSES[status]
  const link = safeLink(receipt.link)
  // `RECEIPTS_KEY` is the first part of every page's query key, so the reload isn't tied to the
  // page on which the button was pressed.
  const [send, isSending] = useWrite(() => sendAgain(receipt), {
    reloads: [RECEIPTS_KEY],
    done: 'Чек уйдёт в течение минуты',
    failed: 'Не удалось отправить чек',
  })
  // Optional facts may be false, null or empty here. `filter(Boolean)` drops them before joining,
  // so no stray " · " is left: a live receipt without document or problem reads "123.45 ₽ · " and
  // its date.
  const facts = [
    `${(amount / KOPECKS).toFixed(2)} ₽`,
    formatDateTime(created_at),
    is_test && 'тестовый',
    document && `ФД: ${document}`,
    problem,
  ]
  // The status decides first: a receipt with an error offers only sending again, even if it has a
  // link. Others offer the link, and no button at all when `safeLink` gives nothing back.
  return (
    <Row
      title={
        <>
          Заказ {number} <Badge color={color}>{label}</Badge>
        </>
      }
      caption={facts.filter(Boolean).join(' · ')}
      actions={
        status === 'error' ? (
          <Button variant="default" size="compact-md" loading={isSending} onClick={send}>
            Отправить снова
          </Button>
        ) : (
          link && (
            <Button
              component="a"
              variant="default"
              size="compact-md"
              href={link}
              target="_blank"
              rel="noopener noreferrer"
            >
              ОФД
            </Button>
          )
        )
      }
    />
  )
}
