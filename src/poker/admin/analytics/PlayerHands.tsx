/*
 * Draws summaries made by `summariseHand` as rows with the table, blinds, local time and signed
 * result of a hand, and with the cards where they are known. It reads nothing itself: the caller
 * supplies the hands, and their order is kept.
 */
import { Badge } from '@mantine/core'
import dayjs from 'dayjs'
import { History } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { formatSigned } from '@/ui/text/format.ts'
import { CardRow } from '../../hands/CardRow.tsx'
import type { PlayerHandSummary } from './hands.ts'

/**
 * A result of exactly 0 gets the gray badge, just as a loss does. Where `hole_cards` is null, the
 * row has no cards at its end.
 */
export function PlayerHands({ hands }: { hands: readonly PlayerHandSummary[] }) {
  if (!hands.length) return <EmptyState icon={History} title="Нет истории рук" />
  return (
    <RowList rows={hands}>
      {(hand) => (
        <Row
          key={hand.id}
          title={`Hand #${hand.hand_number}`}
          caption={[
            hand.table_name,
            `${hand.small_blind}/${hand.big_blind}`,
            dayjs(hand.created_at).format('DD.MM.YYYY, HH:mm:ss'),
          ].join(' • ')}
          figure={
            <Badge color={hand.won_amount > 0 ? 'live' : 'gray'}>{formatSigned(hand.won_amount)}</Badge>
          }
          actions={hand.hole_cards && <CardRow cards={hand.hole_cards} isApart />}
        />
      )}
    </RowList>
  )
}
