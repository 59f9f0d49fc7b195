/*
 * Supplies the platform's board with its words and player actions, and serves as the default
 * settings of TableSeating. Messages are built from the result of a stored plan or from the
 * analysis of the tables, with two small helpers for counting players. Nothing here keeps state;
 * useSeatingBoard receives the finished settings object.
 */
import { counted, formatNumber, PLAYERS, plural } from '@/ui/text/format.ts'
import { PLATFORM_BOARD } from '../boards.ts'
import { MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import { ELIMINATE, MOVE, RESTORE } from '../entries/row-actions.ts'
import type { SeatingTable } from '../seats/seats.ts'
import { atTables, type BoardTexts, SEATED, SEATS } from './board-texts.ts'
import type { BoardSettings } from './use-seating-board.ts'

/**
 * Shows players against seats: table 3 with 6 players and 9 seats becomes "Стол 3: 6/9".
 */
const countPlayers = ({ table_number, active_players, max_seats }: SeatingTable) =>
  `Стол ${table_number}: ${active_players}/${max_seats}`
/**
 * The Set drops the second number when smallest and largest agree: [9, 8, 9] gives "8-9", [9, 9]
 * gives "9". It needs at least one size, since Math.min of nothing is Infinity.
 */
const sizeRange = (sizes: number[]) => [...new Set([Math.min(...sizes), Math.max(...sizes)])].join('-')

/**
 * Has no text for recommended, applyMoves or balanceNote, all of which are optional; the plan
 * panel then uses its general label and leaves the note out.
 */
const TEXTS: BoardTexts = {
  title: 'Рассадка игроков',
  eliminated: 'Выбывшие игроки',
  table: {
    name: (table) => `СТОЛ ${table}`,
    finalName: '🏆 ФИНАЛЬНЫЙ СТОЛ',
    finalRound: 'ЧЕМПИОНСКИЙ РАУНД',
    players: 'Игроков',
    advised: 'РЕКОМЕНДУЕТСЯ',
    freeSeat: 'СВОБОДНО',
    foot: ({ average_stack, dealer_position, is_final_table }) => [
      `Ср. стек ${formatNumber(average_stack)}`,
      dealer_position !== undefined && `Дилер #${dealer_position}`,
      `Статус ${is_final_table ? 'ФИНАЛ' : 'АКТИВЕН'}`,
    ],
  },
  actions: [
    ['openNewTable', 'Новый стол'],
    ['balance', 'Баланс'],
    ['seatLate', 'Авто-рассадка'],
    ['rankPlayers', 'Позиции'],
    ['finalTable', 'ФИНАЛЬНЫЙ СТОЛ'],
  ],
  plans: {
    seatAll: {
      // For 26 players at tables of 9, 9 and 8 this tells 3 tables and the range "8-9". The noun
      // after the range agrees with the larger number, here 9.
      done: ({ players, tableSizes }) => [
        'Рассадка завершена',
        `${counted(players, SEATED)} ${atTables(tableSizes)} (${sizeRange(tableSizes)} ${plural(Math.max(...tableSizes), PLAYERS)}/стол)`,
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
        `${counted(players, PLAYERS)} рандомно рассажены за другие столы`,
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
  // Does not look at the number of tables, so a single table gets the same answer as several.
  balanced: () => ['Анализ баланса', '✅ Столы идеально сбалансированы (разница ≤1 игрока)'],
  // Lists the tables that need players before those that can give some, one line each. The lines
  // are joined into one string, so whatever shows the message must keep line breaks for the list
  // to be readable.
  unbalanced: ({ difference, needPlayers, canGive }) => [
    `⚠️ Требуется балансировка (разница ${counted(difference, PLAYERS)})`,
    [
      '📊 Текущее состояние:',
      ...needPlayers.map((table) => `🔻 ${countPlayers(table)} (нужны игроки)`),
      ...canGive.map((table) => `🔺 ${countPlayers(table)} (можно переместить игроков)`),
    ].join('\n'),
  ],
  cannotBreak: (needed, available) => [
    'Невозможно расформировать стол',
    `Нужно ${counted(needed, SEATS)}, доступно только ${available}`,
  ],
  ranked: [
    'Позиции пересчитаны',
    'Финальные позиции всех выбывших игроков обновлены согласно времени выбывания.',
  ],
}

export const PLATFORM_BOARD_SETTINGS: BoardSettings = {
  board: PLATFORM_BOARD,
  texts: TEXTS,
  panel: {
    viewer: 'platform',
    removalText: () => 'Игрок будет удалён из турнира без призового места.',
    // The same for every tournament, as the sales are not read; a player who is out is offered
    // RESTORE here, where the club's boards offer RETURN.
    rowActions: () => ({
      registered: [],
      playing: [MOVE, ELIMINATE],
      eliminated: [RESTORE],
    }),
    texts: {
      ...MANAGEMENT_TEXTS,
      eliminate: { done: () => ['Игрок выбыл', 'Игрок исключен'], failed: 'Не удалось исключить игрока' },
      restore: {
        // Names table and seat when one was found. Otherwise the player is active again without a
        // place, and the message says how to get one.
        done: ({ to }) => [
          'Игрок восстановлен',
          to
            ? `Игрок посажен за стол ${to.table}, место ${to.seat}`
            : 'Игрок возвращен в активный список. Нет свободных мест - используйте авто-рассадку.',
        ],
        failed: 'Не удалось восстановить игрока',
      },
    },
  },
}
