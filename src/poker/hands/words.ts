import { ACTION_COLOURS, costsChips, readAction } from '../table-kit/seat/actions.ts'
import type { HandHistoryAction, HandStreet } from './hand-record.ts'

export const HANDS = ['рука', 'руки', 'рук'] as const

export const HAND_STREET_LABELS: Record<HandStreet, string> = {
  preflop: 'Префлоп',
  flop: 'Флоп',
  turn: 'Тёрн',
  river: 'Ривер',
  showdown: 'Шоудаун',
}

const NAMES: Partial<Record<string, string>> = {
  fold: 'Фолд',
  check: 'Чек',
  call: 'Колл',
  bet: 'Ставка',
  raise: 'Рейз',
  'all-in': 'Олл-ин',
}

/** What somebody did, and how much he then had bet on this street; 0 for a check or a fold. */
export function readHandAction({ actionType, amount = 0 }: Pick<HandHistoryAction, 'actionType' | 'amount'>) {
  const { tone } = readAction(actionType)
  return {
    tone,
    name: NAMES[tone] ?? actionType,
    colour: ACTION_COLOURS[tone],
    amount: costsChips(tone) ? amount : 0,
  }
}
