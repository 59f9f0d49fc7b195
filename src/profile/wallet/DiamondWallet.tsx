/*
 * Shows a player's diamond balance, his totals and a folded history of recent movements. The
 * wallet comes from useWallet through QueryState, while whether diamonds are sold is asked
 * separately and decides what the card's header offers. The plus button and PurchaseInAddress at
 * the bottom pass nothing to each other: both call usePurchase, which keeps the open state under
 * one shared name.
 */
import { ActionIcon, Button, Collapse } from '@mantine/core'
import { ChevronDown, Plus } from 'lucide-react'
import { useState } from 'react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime, formatNumber } from '@/ui/text/format.ts'
import classes from './DiamondWallet.module.css'
import { formatMovement, getTransactionTypeLabel } from './diamonds.ts'
import { PurchaseInAddress, usePurchase } from './PurchaseInAddress.tsx'
import { type DiamondTransaction, SHOWN_MOVEMENTS, useSellsDiamonds, useWallet } from './queries.ts'
import { TransactionTypeIcon } from './TransactionTypeIcon.tsx'

/** What a player holds for online games, and where it came from. */
export default function DiamondWallet({ playerId }: { playerId: string }) {
  // Has three outcomes: undefined while unknown shows neither the button nor the notice, false
  // shows the notice, and true shows the button. That is why the caption compares with false
  // instead of negating, which would announce closed sales during loading.
  const { data: isSelling } = useSellsDiamonds()
  const { open } = usePurchase()
  return (
    <Card
      title="Алмазы"
      caption={isSelling === false && 'Покупка алмазов отключена'}
      actions={
        isSelling && (
          <ActionIcon variant="light" color="accent" aria-label="Купить алмазы" onClick={open}>
            <Plus size={22} />
          </ActionIcon>
        )
      }
    >
      <QueryState query={useWallet(playerId)}>
        {({ balance, total_purchased, total_spent, total_won, movements }) => (
          <>
            <strong className={classes.balance}>{formatNumber(balance)} 💎</strong>
            <dl className={classes.totals}>
              <div>
                <dt>Куплено</dt>
                <dd data-tone="live">{formatNumber(total_purchased)}</dd>
              </div>
              <div>
                <dt>Потрачено</dt>
                <dd data-tone="danger">{formatNumber(total_spent)}</dd>
              </div>
              <div>
                <dt>Выиграно</dt>
                <dd data-tone="warning">{formatNumber(total_won)}</dd>
              </div>
            </dl>
            <History movements={movements} />
          </>
        )}
      </QueryState>
      <PurchaseInAddress playerId={playerId} />
    </Card>
  )
}

/**
 * Gets at most SHOWN_MOVEMENTS rows, newest first. A full list of 20 is headed as the last 20,
 * since older ones may exist; with 7 the heading just gives the number. Negative amounts take the
 * danger tone, and zero counts with the positive ones, in its tone as in the plus sign from
 * formatMovement.
 */
function History({ movements }: { movements: DiamondTransaction[] }) {
  // Folded at first and kept only in this component, so it folds again after a remount.
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div>
      <Button
        fullWidth
        variant="subtle"
        color="gray"
        justify="space-between"
        rightSection={<ChevronDown className={classes.fold} size={18} aria-hidden />}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        История ({movements.length === SHOWN_MOVEMENTS && 'последние '}
        {movements.length})
      </Button>
      <Collapse expanded={isOpen}>
        {movements.length ? (
          <div className={classes.history}>
            <RowList rows={movements}>
              {({ id, transaction_type, created_at, amount }) => (
                <Row
                  key={id}
                  leading={<TransactionTypeIcon type={transaction_type} />}
                  title={getTransactionTypeLabel(transaction_type)}
                  caption={formatDateTime(created_at)}
                  figure={<span data-tone={amount < 0 ? 'danger' : 'live'}>{formatMovement(amount)}</span>}
                />
              )}
            </RowList>
          </div>
        ) : (
          <p className={classes.none}>Нет операций</p>
        )}
      </Collapse>
    </div>
  )
}
