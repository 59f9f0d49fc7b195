/*
 * Holds the words for diamond movements: the operations that can be chosen, the label and colour
 * of each stored type, and the rows of the CSV file.
 */
import dayjs from 'dayjs'
import type { CsvRow } from '@/core/files/csv.ts'
import type { DiamondMovement } from './queries.ts'

/** What administrators do to a wallet. */
export const OPERATIONS = [
  { value: 'admin_add', label: 'Начислить' },
  { value: 'admin_remove', label: 'Списать' },
  { value: 'bonus', label: 'Бонус' },
] as const

/**
 * Follows the values in OPERATIONS, so a new entry there widens the type too.
 */
export type Operation = (typeof OPERATIONS)[number]['value']

const TYPES: Record<string, [label: string, colour: string]> = {
  purchase: ['Покупка', 'live'],
  admin_add: ['Начисление', 'violet'],
  admin_remove: ['Списание', 'danger'],
  tournament_entry: ['Турнир', 'danger'],
  tournament_prize: ['Приз', 'yellow'],
  refund: ['Возврат', 'blue'],
  bonus: ['Бонус', 'violet'],
}

/**
 * An unlisted type isn't an error: it shows under its own stored name in gray.
 */
export function describeType(type: string) {
  const [label, colour] = TYPES[type] ?? [type, 'gray']
  return { label, colour }
}

/**
 * The same names as the keys in toCsvRow; change both together.
 */
export const CSV_COLUMNS = ['Дата', 'Игрок', 'Тип', 'Сумма', 'До', 'После', 'Описание', 'ID игрока']

export const toCsvRow = (movement: DiamondMovement): CsvRow => ({
  Дата: dayjs(movement.created_at).format('DD.MM.YYYY HH:mm'),
  Игрок: movement.player.name,
  Тип: describeType(movement.transaction_type).label,
  Сумма: movement.amount,
  До: movement.balance_before,
  После: movement.balance_after,
  Описание: movement.description,
  'ID игрока': movement.player_id,
})
