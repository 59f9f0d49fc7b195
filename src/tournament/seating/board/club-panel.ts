/*
 * Defines how the club's combined panel speaks and what its director may do with each player. The
 * texts are shorter than those of the club's seating tab, and many messages are a single string.
 * Row actions are computed from what the tournament sells, and the done functions later word the
 * outcome of such an action. CLUB_PANEL_SETTINGS ties both to the board's key for
 * SeatingPlayersPanel.
 */
import { counted, formatNumber, formatSigned, PLAYERS } from '@/ui/text/format.ts'
import { CLUB_PANEL } from '../boards.ts'
import { atSeat, type Done, MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import {
  ADD_ADDON,
  ADD_DOUBLE_ADDON,
  ADD_REENTRY,
  ADD_REENTRY_AND_ADDON,
  CANCEL_ADDONS,
  ELIMINATE,
  hasNoAddon,
  MOVE,
  type PanelRowActions,
  REMOVE,
  RETURN,
  type Sales,
  UNDO_REENTRY,
  when,
  whileSold,
} from '../entries/row-actions.ts'
import { atTables, type BoardTexts, SEATED, SEATS } from './board-texts.ts'
import type { BoardSettings } from './use-seating-board.ts'

/**
 * Leaves out applyMoves and balanceNote, so the plan panel falls back to its general button label
 * and shows no note.
 */
const TEXTS: BoardTexts = {
  title: 'Рассадка & Игроки',
  table: {
    name: (table) => `Стол ${table}`,
    finalName: '🏆 ФИНАЛ',
    advised: 'РЕК.',
    freeSeat: '—',
    foot: ({ average_stack }) => [`Ср: ${formatNumber(average_stack)}`],
  },
  actions: [
    ['balance', 'Баланс', 'Выровнять столы'],
    ['seatLate', 'Авто', 'Посадить тех, кто без места'],
    ['reseat', 'Пере', 'Рассадить всех заново'],
    ['finalTable', 'Финал', 'Собрать финальный стол'],
    ['clear', 'Очистить', 'Снять всех с мест'],
  ],
  plans: {
    seatAll: {
      done: ({ players, tableSizes }) => [
        'Рассадка выполнена',
        `${counted(players, PLAYERS)} ${atTables(tableSizes)}`,
      ],
      failed: 'Ошибка рассадки',
    },
    seatLate: { done: ({ players }) => ['Авто-рассадка', counted(players, SEATED)], failed: 'Ошибка' },
    balance: { done: () => '✅ Балансировка выполнена', failed: 'Ошибка' },
    breakTable: { done: () => '🎲 Стол расформирован', failed: 'Ошибка' },
    finalTable: { done: () => '🏆 ФИНАЛЬНЫЙ СТОЛ!', failed: 'Ошибка' },
  },
  allSeated: 'Все игроки рассажены',
  // Takes the number of tables: 2 or more are called balanced, while 0 or 1 needs no balancing at
  // all.
  balanced: (tables) => (tables > 1 ? '✅ Столы сбалансированы' : 'Балансировка не требуется'),
  unbalanced: () => '⚖️ Рекомендации',
  recommended: (players) => [
    '⚖️ Рекомендации готовы',
    counted(players, ['пересадка', 'пересадки', 'пересадок']),
  ],
  cannotBreak: (needed, available) => [
    'Невозможно расформировать',
    `Нужно ${counted(needed, SEATS)}, доступно ${available}`,
  ],
  ranked: 'Позиции пересчитаны',
}

/** What a club's director does with a player: what the tournament sells, and his seat. */
const rowActions = (sales: Sales): PanelRowActions => {
  // The has… flags decide whether a group of actions belongs in the row, while reentry, addon and
  // doubleAddon go to whileSold for the single action. Keep the two apart when adding something to
  // sell.
  const { reentry, addon, doubleAddon, hasReentries, hasAddons, hasDoubleAddons } = sales
  // UNDO_REENTRY stands outside whileSold, so it does not depend on reentry. The add-on action is
  // a spread copy, which leaves the shared ADD_ADDON unchanged, and it names CANCEL_ADDONS as the
  // alternative when hasNoAddon does not suit. The combined action needs reentry and addon
  // together. Moving, eliminating and removing come last and are offered whatever is sold.
  return {
    registered: [],
    playing: [
      ...when(hasReentries, whileSold(reentry, ADD_REENTRY), UNDO_REENTRY),
      ...when(
        hasAddons,
        whileSold(addon, { ...ADD_ADDON, label: 'Add-on', suits: hasNoAddon, otherwise: CANCEL_ADDONS }),
      ),
      ...when(hasDoubleAddons, whileSold(doubleAddon, ADD_DOUBLE_ADDON)),
      ...when(hasAddons, whileSold(reentry && addon, ADD_REENTRY_AND_ADDON)),
      MOVE,
      ELIMINATE,
      REMOVE,
    ],
    eliminated: [...when(hasReentries, whileSold(reentry, ADD_REENTRY)), RETURN],
  }
}

/**
 * The sign comes from formatSigned, so one helper words both chips that are added and chips that
 * are taken back.
 */
const chipsOf = ({ chips }: Done) => `${formatSigned(chips)} фишек`

/**
 * Each text that is changed spreads its default first and then replaces done. The order matters:
 * the default's other fields stay, and a spread placed last would bring the old done back.
 */
export const CLUB_PANEL_SETTINGS: BoardSettings = {
  board: CLUB_PANEL,
  texts: TEXTS,
  panel: {
    viewer: 'club',
    answersBothAtOnce: true,
    hasShortRows: true,
    requestsTitle: '⚠️ Запросы',
    rowActions,
    removalTitle: (name) => `Удалить ${name}?`,
    removalText: () => 'Игрок будет удалён из турнира без призового места.',
    texts: {
      ...MANAGEMENT_TEXTS,
      eliminate: { ...MANAGEMENT_TEXTS.eliminate, done: () => 'Игрок выбыл' },
      remove: { ...MANAGEMENT_TEXTS.remove, done: ({ name }) => ['Удалён', name] },
      move: { ...MANAGEMENT_TEXTS.move, done: ({ to }) => ['Пересадка', atSeat(to)] },
      restore: {
        ...MANAGEMENT_TEXTS.restore,
        // An absent seat is a normal outcome here: the player is back in the tournament but still
        // has to be seated.
        done: ({ to }) => [
          'Игрок восстановлен',
          to ? atSeat(to) : 'Используйте авто-рассадку для размещения',
        ],
      },
      addReentry: { ...MANAGEMENT_TEXTS.addReentry, done: () => 'Re-entry добавлен' },
      undoReentry: { ...MANAGEMENT_TEXTS.undoReentry, done: () => 'Re-entry убран' },
      addAddon: { ...MANAGEMENT_TEXTS.addAddon, done: () => 'Доп. набор добавлен' },
      addDoubleAddon: {
        ...MANAGEMENT_TEXTS.addDoubleAddon,
        done: (done) => ['x2 Доп. набор добавлен', chipsOf(done)],
      },
      addReentryAndAddon: {
        ...MANAGEMENT_TEXTS.addReentryAndAddon,
        done: (done) => ['RE + Доп. набор', chipsOf(done)],
      },
      confirmReentryRequest: {
        ...MANAGEMENT_TEXTS.confirmReentryRequest,
        done: ({ name }) => `✅ Re-entry: ${name}`,
      },
      confirmAddonRequest: {
        ...MANAGEMENT_TEXTS.confirmAddonRequest,
        // One set gives no prefix, two sets give "x2 " before the name of the add-on.
        done: ({ name, sets }) => `✅ ${sets > 1 ? 'x2 ' : ''}Доп. набор: ${name}`,
      },
      confirmRequests: {
        ...MANAGEMENT_TEXTS.confirmRequests,
        // With a count of 3 only the number is told; with 1 the player is named and both purchases
        // are mentioned.
        done: ({ name, count }) =>
          count > 1 ? `✅ Подтверждено запросов: ${count}` : `✅ RE + Доп. набор: ${name}`,
      },
      rejectReentryRequest: { ...MANAGEMENT_TEXTS.rejectReentryRequest, done: () => 'Запрос отклонён' },
      rejectAddonRequest: { ...MANAGEMENT_TEXTS.rejectAddonRequest, done: () => 'Запрос отклонён' },
      rejectRequests: { ...MANAGEMENT_TEXTS.rejectRequests, done: () => 'Запрос отклонён' },
      cancelAddons: {
        ...MANAGEMENT_TEXTS.cancelAddons,
        // Sets are negative when add-ons are cancelled, so the minus turns them round for display:
        // -2 is shown as "(x2)". The chips keep their own sign.
        done: (done) => ['Аддон отменён', `${chipsOf(done)} (x${-done.sets})`],
      },
    },
  },
}
