import { Badge, Button } from '@mantine/core'
import { useState } from 'react'
import { Card } from '@/ui/Card.tsx'
import { formatDateTime } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SampleNotice } from '@/ui/SampleNotice.tsx'
import { RECEIPT_STATUSES, sampleReceipts } from './fiscal.ts'

const KOPECKS = 100

export function FiscalReceipts() {
  const [receipts] = useState(() => sampleReceipts(Date.now()))
  return (
    <Card title="История фискальных чеков">
      <SampleNotice>Так будет выглядеть история чеков. Настоящие чеки здесь не хранятся.</SampleNotice>
      <RowList rows={receipts}>
        {({ id, order, amount, status, document, link, at }) => (
          <Row
            key={id}
            title={
              <>
                Заказ {order}{' '}
                <Badge color={RECEIPT_STATUSES[status].color}>{RECEIPT_STATUSES[status].label}</Badge>
              </>
            }
            caption={[`${(amount / KOPECKS).toFixed(2)} ₽`, formatDateTime(at), document && `ФД: ${document}`]
              .filter(Boolean)
              .join(' · ')}
            actions={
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
            }
          />
        )}
      </RowList>
    </Card>
  )
}
