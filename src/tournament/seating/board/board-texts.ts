import type { Message } from '@/core/writing/messages.ts'
import { counted, PLAYERS } from '@/ui/format.ts'
import type { BalanceAnalysis } from '../seating.ts'
import type { SeatingTable } from '../seats.ts'

export const TABLES = ['стол', 'стола', 'столов'] as const
const SEATED = ['игрок рассажен', 'игрока рассажено', 'игроков рассажено'] as const

/** What a board plans before it is stored. */
export type PlanKind = 'seatAll' | 'seatLate' | 'balance' | 'breakTable' | 'finalTable'

/** What the director can do to the whole seating once players sit. */
export type BoardAction =
  'seatLate' | 'balance' | 'reseat' | 'openNewTable' | 'rankPlayers' | 'finalTable' | 'clear'

/** A stored plan, for the words about it. */
export interface Seated {
  /** Players who were given a seat. */
  players: number
  /** Players at each table in use. */
  tableSizes: number[]
}

interface Wording {
  done: (seated: Seated) => Message
  failed: string
}

/** What a board calls its actions and says about them. Boards differ in these words more than in what they do. */
export interface BoardTexts {
  title: string
  /** In the order of the buttons. */
  actions: readonly (readonly [action: BoardAction, label: string, title?: string])[]
  plans: Record<PlanKind, Wording>
  allSeated: Message
  balanced: (tables: number) => Message
  /** Why the tables should be balanced; the moves follow. */
  unbalanced: (analysis: BalanceAnalysis) => Message
}

const countPlayers = ({ table_number, active_players, max_seats }: SeatingTable) =>
  `Стол ${table_number}: ${active_players}/${max_seats}`
const sizeRange = (sizes: number[]) => `${Math.min(...sizes)}-${Math.max(...sizes)}`

export const PLATFORM_BOARD_TEXTS: BoardTexts = {
  title: 'Рассадка игроков',
  actions: [
    ['seatLate', 'Авто-рассадка'],
    ['balance', 'Баланс'],
    ['finalTable', 'ФИНАЛЬНЫЙ СТОЛ'],
    ['openNewTable', 'Новый стол'],
    ['rankPlayers', 'Позиции'],
  ],
  plans: {
    seatAll: {
      done: ({ players, tableSizes }) => [
        'Рассадка завершена',
        `${counted(players, SEATED)} за ${counted(tableSizes.length, TABLES)} (${sizeRange(tableSizes)} игроков/стол)`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
    seatLate: {
      done: ({ players, tableSizes }) => [
        'Авто-рассадка завершена',
        `${counted(players, SEATED)}. Всего столов: ${tableSizes.length}`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
    balance: {
      done: ({ players }) => ['Столы сбалансированы', `Пересажено игроков: ${players}`],
      failed: 'Не удалось сохранить рассадку',
    },
    breakTable: {
      done: ({ players }) => [
        '🎲 Стол расформирован',
        `${counted(players, ['игрок рандомно рассажен', 'игрока рандомно рассажены', 'игроков рандомно рассажены'])} за другие столы`,
      ],
      failed: 'Не удалось расформировать стол',
    },
    finalTable: {
      done: ({ players }) => [
        '🏆 ФИНАЛЬНЫЙ СТОЛ СФОРМИРОВАН!',
        `${counted(players, SEATED)} за финальный стол`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
  },
  allSeated: ['Все игроки рассажены', 'Нет игроков без мест'],
  balanced: () => ['Анализ баланса', '✅ Столы идеально сбалансированы (разница ≤1 игрока)'],
  unbalanced: ({ difference, needPlayers, canGive }) => [
    `Требуется балансировка (разница ${counted(difference, PLAYERS)})`,
    [
      ...needPlayers.map((table) => `🔻 ${countPlayers(table)} (нужны игроки)`),
      ...canGive.map((table) => `🔺 ${countPlayers(table)} (можно переместить игроков)`),
    ].join('\n'),
  ],
}

export const CLUB_PANEL_TEXTS: BoardTexts = {
  title: 'Рассадка & Игроки',
  actions: [
    ['seatLate', 'Авто', 'Авто-рассадка'],
    ['balance', 'Баланс'],
    ['finalTable', 'Финал', 'Финальный стол'],
    ['reseat', 'Пере', 'Рассадить всех заново'],
    ['clear', 'Очистить'],
  ],
  plans: {
    seatAll: {
      done: ({ players, tableSizes }) => [
        'Рассадка выполнена',
        `${counted(players, PLAYERS)} за ${counted(tableSizes.length, TABLES)}`,
      ],
      failed: 'Ошибка рассадки',
    },
    seatLate: { done: ({ players }) => ['Авто-рассадка', counted(players, SEATED)], failed: 'Ошибка' },
    balance: { done: () => '✅ Балансировка выполнена', failed: 'Ошибка' },
    breakTable: { done: () => '🎲 Стол расформирован', failed: 'Ошибка' },
    finalTable: { done: () => '🏆 ФИНАЛЬНЫЙ СТОЛ!', failed: 'Ошибка' },
  },
  allSeated: 'Все игроки рассажены',
  balanced: (tables) => (tables > 1 ? '✅ Столы сбалансированы' : 'Балансировка не требуется'),
  unbalanced: () => '⚖️ Рекомендации',
}
