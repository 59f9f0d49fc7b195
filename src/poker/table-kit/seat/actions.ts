/** One colour for one action, wherever it is shown. */
export type ActionTone = 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all-in' | 'quiet' | 'blind'

interface PokerAction {
  label: string
  tone: ActionTone
}

export const ACTION_COLOURS: Record<ActionTone, string> = {
  fold: '#64748b',
  check: '#0e7490',
  call: '#15803d',
  bet: '#f59e0b',
  raise: '#ea8a00',
  'all-in': '#dc2626',
  quiet: '#374151',
  blind: '#475569',
}

const ACTIONS: Record<string, PokerAction> = {
  fold: { label: 'Фолд', tone: 'fold' },
  check: { label: 'Чек', tone: 'check' },
  call: { label: 'Колл', tone: 'call' },
  bet: { label: 'Бет', tone: 'bet' },
  raise: { label: 'Рейз', tone: 'raise' },
  allin: { label: 'ОЛЛ-ИН', tone: 'all-in' },
  sittingout: { label: 'Вне игры', tone: 'quiet' },
  bank: { label: 'Банк', tone: 'check' },
  sb: { label: 'SB', tone: 'blind' },
  bb: { label: 'BB', tone: 'blind' },
}

/** Folds and checks cost nothing. An amount told with one is what the player had bet on this street before. */
export const costsChips = (tone: ActionTone) => tone !== 'fold' && tone !== 'check'

/** Takes every spelling that is stored or sent: "ALLIN", "all-in", "sitting_out". */
export const readAction = (action: string): PokerAction =>
  ACTIONS[action.toLowerCase().replace(/[-_ ]/g, '')] ?? { label: action, tone: 'fold' }
