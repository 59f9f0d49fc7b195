/*
 * Holds the words and player actions of the club's seating tab as plain data, without state of its
 * own. Functions among the texts receive the outcome of a plan or an action and return the message
 * for it, either one string or a title with a text. CLUB_BOARD_SETTINGS joins them with the
 * board's key and is what useSeatingBoard takes as its settings.
 */
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { CLUB_SEATING_TAB } from '../boards.ts'
import { atSeat, MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import { ELIMINATE, MOVE, RETURN } from '../entries/row-actions.ts'
import { atTables, type BoardTexts, SEATED, SEATS } from './board-texts.ts'
import type { BoardSettings } from './use-seating-board.ts'

/**
 * Sets applyMoves and balanceNote, so the plan panel shows both for a balance plan; other plans
 * keep its general button label.
 */
const TEXTS: BoardTexts = {
  title: 'Рассадка игроков',
  table: {
    name: (table) => `СТОЛ ${table}`,
    finalName: '🏆 ФИНАЛ',
    advised: 'РЕКОМЕНДУЕТСЯ',
    freeSeat: '—',
    // The middle part is false when there is no dealer position, and the type allows that. The
    // test is against undefined, not for truth; position 3 gives "D: #3".
    foot: ({ average_stack, dealer_position, is_final_table }) => [
      `Ср: ${formatNumber(average_stack)}`,
      dealer_position !== undefined && `D: #${dealer_position}`,
      is_final_table ? 'ФИН' : 'АКТ',
    ],
  },
  actions: [
    ['balance', 'Баланс'],
    ['seatLate', 'Авто-рассадка'],
    ['rankPlayers', 'Позиции'],
    ['reseat', 'Перерассадка', 'Рассадить всех заново'],
    ['clear', 'Очистить', 'Снять всех с мест'],
    ['finalTable', 'ФИНАЛЬНЫЙ СТОЛ'],
  ],
  plans: {
    seatAll: {
      // The number of tables is the length of tableSizes, not a sum: sizes [9, 8] with 17 players
      // are told as 17 players at 2 tables.
      done: ({ players, tableSizes }) => [
        'Рассадка завершена',
        `${counted(players, PLAYERS)} ${atTables(tableSizes)}`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
    seatLate: {
      // tableSizes covers the tables in use, so two late players among five tables are reported
      // with 5, however few tables received them.
      done: ({ players, tableSizes }) => [
        'Авто-рассадка завершена',
        `${counted(players, SEATED)}. Столов: ${tableSizes.length}`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
    balance: {
      done: () => ['✅ Балансировка выполнена', 'Игроки пересажены'],
      failed: 'Не удалось сохранить рассадку',
    },
    breakTable: {
      done: ({ players }) => ['🎲 Стол расформирован', `${counted(players, PLAYERS)} рандомно рассажены`],
      failed: 'Не удалось расформировать стол',
    },
    finalTable: {
      done: ({ players }) => [
        '🏆 ФИНАЛЬНЫЙ СТОЛ СФОРМИРОВАН!',
        `${counted(players, PLAYERS)} за финальным столом`,
      ],
      failed: 'Не удалось сохранить рассадку',
    },
  },
  allSeated: ['Все игроки рассажены', 'Нет игроков без мест'],
  // One table or none has nothing to be compared with, so only from two tables on is the seating
  // called balanced.
  balanced: (tables) =>
    tables > 1
      ? ['✅ Столы сбалансированы', 'Пересадки не требуются']
      : ['Балансировка не требуется', 'Один стол или менее'],
  unbalanced: () => 'Рекомендации по балансировке',
  recommended: (players) => [
    '⚖️ Рекомендации готовы',
    `${counted(players, ['пересадка', 'пересадки', 'пересадок'])} для баланса`,
  ],
  balanceNote: '💡 Последний стол получает наименьшее количество игроков для упрощения расформирования',
  applyMoves: 'Применить все',
  // The first number is counted with its noun, the second stands bare: 7 needed and 4 available
  // end in "доступно 4".
  cannotBreak: (needed, available) => [
    'Невозможно расформировать',
    `Нужно ${counted(needed, SEATS)}, доступно ${available}`,
  ],
  ranked: ['Позиции пересчитаны', 'Финальные позиции обновлены'],
}

export const CLUB_BOARD_SETTINGS: BoardSettings = {
  board: CLUB_SEATING_TAB,
  texts: TEXTS,
  panel: {
    viewer: 'club',
    removalText: () => 'Игрок будет удалён из турнира без призового места.',
    // Ignores the sales it could be given, so the offer depends on the player's state alone:
    // someone playing can be moved or eliminated, someone out can return.
    rowActions: () => ({
      registered: [],
      playing: [MOVE, ELIMINATE],
      eliminated: [RETURN],
    }),
    texts: {
      ...MANAGEMENT_TEXTS,
      eliminate: { done: () => ['Игрок выбыл', 'Игрок исключен'], failed: 'Не удалось исключить игрока' },
      move: { done: ({ to }) => ['Игрок перемещён', atSeat(to)], failed: 'Не удалось переместить игрока' },
      restore: {
        // Without a seat to return to, the message points to automatic seating instead of naming a
        // place.
        done: ({ to }) => [
          'Игрок восстановлен',
          to ? atSeat(to) : 'Нет свободных мест — используйте авто-рассадку',
        ],
        failed: 'Не удалось восстановить игрока',
      },
    },
  },
}
