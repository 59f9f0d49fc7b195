/*
 * Turns the outcome of an action on tournament entries into the Russian words a panel shows for
 * it. The facts come in as one Done, and the Wording under the action's key either builds a
 * message from those it needs or gives its fixed `failed` string. Small builders make the wordings
 * that differ only in a title or a phrase. EntryTexts is a full Record, so a new EntryOperation
 * does not compile until each table of this type has words for it.
 */
import type { Message } from '@/core/writing/messages.ts'
import { counted, formatNumber, formatSigned } from '@/ui/text/format.ts'
import type { SeatPlace } from '../seats/seats.ts'
import type { EntryOperation } from './entries.ts'

/** What has been done, for the words about it. */
export interface Done {
  /** The player, or all of them. */
  name: string
  /** Entries that were really changed, and those that were not. */
  count: number
  missed: number
  /** Chips that came to his stack, or left it, and the add-on sets among them. */
  chips: number
  sets: number
  /** The one in which he went out. */
  place?: number
  /** Where he sat, and where he sits now. */
  from?: SeatPlace
  /**
   * What a missing seat means depends on the action: a move then says «Без места», a restore
   * leaves the seat out.
   */
  to?: SeatPlace
}

export interface Wording {
  /**
   * Gives a title with a text, or one plain string, as `confirmRequests` does for several
   * requests.
   */
  done: (done: Done) => Message
  failed: string
}

/** What a panel says about its actions. Panels differ in these words more than in what they do. */
export type EntryTexts = Record<
  | EntryOperation
  | 'registerPlayerByName'
  | 'registerExistingPlayer'
  | 'bulkRegisterPlayers'
  | 'confirm'
  | 'confirmMany'
  | 'seatLater'
  | 'setChips'
  | 'eliminate'
  | 'restore'
  | 'remove'
  | 'move',
  Wording
>

export const atSeat = (place: SeatPlace | undefined) =>
  place ? `Стол ${place.table}, место ${place.seat}` : 'Без места'

/**
 * Russian plural forms in the order of 1, 2 and 5: «1 игрок добавлен», «2 игрока добавлено», «5
 * игроков добавлено». The verb changes along with the noun, so each form holds both.
 */
const ADDED = ['игрок добавлен', 'игрока добавлено', 'игроков добавлено'] as const

const received = ({ name, chips }: Done) => `${name} получил ${formatNumber(chips)} фишек`
/**
 * Signed, unlike `received`, because adding and undoing share it: chips that leave the stack come
 * as a negative number.
 */
const handedOver = ({ chips }: Done) => `Игрок получил ${formatSigned(chips)} фишек`

const changesReentries = (title: string): Wording => ({
  done: (done) => [title, handedOver(done)],
  failed: 'Не удалось обновить ребаи',
})
const changesAddons = (title: string): Wording => ({
  done: (done) => [title, handedOver(done)],
  failed: 'Не удалось обновить аддоны',
})
/**
 * Reads nothing from the Done: a refusal names what was refused, not the player or any chips.
 */
const refuses = (what: string): Wording => ({
  done: () => ['Запрос отклонен', what],
  failed: 'Не удалось отклонить запрос',
})

/** The overview's panel. */
export const MANAGEMENT_TEXTS: EntryTexts = {
  registerPlayerByName: {
    done: () => ['Успех', 'Игрок зарегистрирован на турнир'],
    failed: 'Не удалось зарегистрировать игрока',
  },
  registerExistingPlayer: {
    done: ({ name }) => ['Участник зарегистрирован', `${name} успешно зарегистрирован на мероприятие`],
    failed: 'Не удалось зарегистрировать участника',
  },
  bulkRegisterPlayers: {
    done: ({ count, missed }) => [
      'Массовая регистрация завершена',
      `Зарегистрировано: ${count}, Ошибок: ${missed}`,
    ],
    failed: 'Не удалось зарегистрировать игроков',
  },
  confirm: {
    done: ({ name }) => ['Игрок подтверждён', `${name} добавлен в турнир`],
    failed: 'Не удалось подтвердить игрока',
  },
  confirmMany: {
    done: ({ count }) => ['Все игроки подтверждены', `${counted(count, ADDED)} в турнир`],
    failed: 'Не удалось подтвердить игроков',
  },
  seatLater: {
    done: ({ name }) => ['Место — позже', `${name} сядет, когда придёт`],
    failed: 'Не удалось ответить игроку',
  },
  setChips: {
    done: ({ chips }) => ['Стек обновлён', `${formatNumber(chips)} фишек`],
    failed: 'Не удалось обновить стек',
  },
  eliminate: {
    done: ({ name }) => ['Игрок исключен', `${name} выбыл из турнира`],
    failed: 'Не удалось исключить игрока',
  },
  restore: {
    // The filter drops an absent seat together with its separator: «Анна снова в игре · Стол 2,
    // место 5» with one, «Анна снова в игре» without.
    done: ({ name, to }) => [
      'Игрок восстановлен',
      [`${name} снова в игре`, to && atSeat(to)].filter(Boolean).join(' · '),
    ],
    failed: 'Не удалось восстановить игрока',
  },
  remove: {
    done: ({ name }) => ['Регистрация удалена', `${name} удалён из турнира`],
    failed: 'Не удалось удалить регистрацию',
  },
  move: {
    // The full sentence needs both seats. Somebody who had none, or has none now, gets the short
    // form, such as «Анна: Стол 2, место 5» or «Анна: Без места».
    done: ({ name, from, to }) => [
      'Игрок перемещен',
      from && to
        ? `${name} перемещен со стола ${from.table} места ${from.seat} за стол ${to.table} место ${to.seat}`
        : `${name}: ${atSeat(to)}`,
    ],
    failed: 'Не удалось переместить игрока',
  },

  addReentry: changesReentries('Ребай добавлен'),
  undoReentry: changesReentries('Ребай удален'),
  addAddon: changesAddons('Аддон добавлен'),
  undoAddon: changesAddons('Аддон удален'),
  addDoubleAddon: changesAddons('x2 Доп. набор добавлен'),
  addReentryAndAddon: changesAddons('RE + Доп. набор'),
  cancelAddons: changesAddons('Аддон отменён'),

  confirmReentryRequest: {
    done: (done) => ['✅ Re-entry подтвержден', received(done)],
    failed: 'Не удалось подтвердить re-entry',
  },
  confirmAddonRequest: {
    done: (done) => ['✅ Доп. набор подтвержден', received(done)],
    failed: 'Не удалось подтвердить доп. набор',
  },
  confirmRequests: {
    // Several requests may belong to different players, so only their number is told; a single one
    // names the player and his chips.
    done: (done) =>
      done.count > 1 ? `✅ Подтверждено запросов: ${done.count}` : ['✅ Запрос подтвержден', received(done)],
    failed: 'Не удалось подтвердить запрос',
  },
  rejectReentryRequest: refuses('Re-entry отклонен'),
  rejectAddonRequest: refuses('Доп. набор отклонен'),
  rejectRequests: refuses('Re-entry и доп. набор отклонены'),
}
