import { formatNumber } from '@/ui/text/format.ts'

const DIAMONDS_PER_ROUBLE = 5
export const SMALLEST_PURCHASE = 100

export const diamondsFor = (roubles: number) => roubles * DIAMONDS_PER_ROUBLE

/** What is offered, in roubles. */
export const DIAMOND_PACKAGES = [100, 200, 500, 1000]

const TRANSACTION_TYPE_LABELS: Record<string, string> = {
  purchase: 'Покупка',
  admin_add: 'Начисление',
  bonus: 'Бонус',
  admin_remove: 'Списание',
  tournament_entry: 'Взнос',
  tournament_prize: 'Приз',
  refund: 'Возврат',
  cash_game_buyin: 'Бай-ин',
  cash_game_cashout: 'Кэшаут',
}

/** A type that nobody has named yet is shown by its own word. */
export const getTransactionTypeLabel = (type: string) => TRANSACTION_TYPE_LABELS[type] ?? type

export const formatMovement = (amount: number) => (amount < 0 ? '' : '+') + formatNumber(amount)
