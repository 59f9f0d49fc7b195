import { ArrowLeftRight, Check, type LucideIcon, RotateCcw, Trash2, UserX } from 'lucide-react'
import { type EntryViewer, type OpenEntries, openEntries } from '../../record/entry-windows.ts'
import { addonCount, type EntryCounters, lastAddonLevel, reentryCount } from '../../record/fields.ts'
import { allowsReentry } from '../../record/formats.ts'
import type { EntryOperation } from './entries.ts'

export type EntryAction =
  EntryOperation | 'confirm' | 'eliminate' | 'restore' | 'remove' | 'move' | 'seatLater'

type Words = string | ((entry: EntryCounters) => string | number)

/** Something that a list lets the director do to an entry. */
export interface RowAction {
  action: EntryAction
  /** The whole words. */
  label: string
  icon?: LucideIcon
  tone?: 'danger' | 'live'
  /** What its button in a row says; without it, the icon says all. */
  sign?: Words
  /** The same on a phone, whose rows have room only for what is used in play: all else waits behind them. */
  phoneSign?: string
  /** Stands before the button. */
  lead?: Words
  /** Whom it is offered to; without it, everybody. In the rows of others its place stays empty. */
  suits?: (entry: EntryCounters) => boolean
  /** In the rows of others it is pale in place of gone. */
  staysPale?: true
  /** What its place offers to others: to take back what they have. */
  otherwise?: RowAction
}

export const say = (words: Words | undefined, entry: EntryCounters) =>
  typeof words === 'function' ? words(entry) : words

/** What the place of a button offers for this entry. */
export const findOffer = (entry: EntryCounters, place: RowAction) =>
  [place, place.otherwise].find((one) => one && (one.suits?.(entry) ?? true))

/** By the state of an entry; the first action is the main one. */
export interface PanelRowActions {
  registered: RowAction[]
  playing: RowAction[]
  eliminated: RowAction[]
}

/** What a tournament sells besides the entry: at this level, and at any. */
export interface Sales extends OpenEntries {
  hasReentries: boolean
  hasAddons: boolean
  hasDoubleAddons: boolean
}

type Tournament = Parameters<typeof openEntries>[0]

/** What was sold before the club changed its mind can still be taken back. */
export const salesOf = (
  tournament: Tournament,
  viewer: EntryViewer,
  entries: readonly EntryCounters[] = [],
): Sales => {
  const sellsEntries = viewer === 'platform' || allowsReentry(tournament.tournament_format)
  const sellsAddons = sellsEntries && lastAddonLevel(tournament) > 0
  return {
    ...openEntries(tournament, viewer),
    hasReentries: sellsEntries || entries.some(hasReentry),
    hasAddons: sellsAddons || entries.some(hasAddon),
    hasDoubleAddons: sellsAddons && Boolean(tournament.additional_x2_enabled),
  }
}

export const when = (isOffered: boolean, ...actions: RowAction[]) => (isOffered ? actions : [])

/** Between its sales its place stays, so that nothing moves under a finger. */
export const whileSold = (isSold: boolean, rowAction: RowAction): RowAction =>
  isSold ? rowAction : { ...rowAction, suits: () => false, staysPale: undefined }

const hasReentry = (entry: EntryCounters) => reentryCount(entry) > 0
const hasAddon = (entry: EntryCounters) => addonCount(entry) > 0
export const hasNoAddon = (entry: EntryCounters) => !hasAddon(entry)

export const CONFIRM: RowAction = {
  action: 'confirm',
  label: 'Подтвердить',
  icon: Check,
  tone: 'live',
  sign: 'Подтвердить',
  phoneSign: 'Подтвердить',
}
export const ELIMINATE: RowAction = {
  action: 'eliminate',
  label: 'Исключить',
  icon: UserX,
  tone: 'danger',
  sign: 'Исключить',
  phoneSign: '',
}
export const RESTORE: RowAction = {
  action: 'restore',
  label: 'Восстановить',
  icon: RotateCcw,
  sign: 'Восстановить',
  phoneSign: 'Верн.',
}
/** The same in a club's words. */
export const RETURN: RowAction = { ...RESTORE, label: 'Вернуть', sign: 'Верн.' }
export const REMOVE: RowAction = { action: 'remove', label: 'Удалить', icon: Trash2 }
export const MOVE: RowAction = { action: 'move', label: 'Переместить', icon: ArrowLeftRight }

export const ADD_REENTRY: RowAction = {
  action: 'addReentry',
  label: 'Re-entry',
  sign: 'RE',
  phoneSign: 'RE',
}
export const UNDO_REENTRY: RowAction = {
  action: 'undoReentry',
  label: 'Убрать RE',
  sign: '−',
  suits: hasReentry,
}
export const ADD_ADDON: RowAction = { action: 'addAddon', label: 'Доп. набор', sign: 'A', phoneSign: 'A' }
export const ADD_DOUBLE_ADDON: RowAction = {
  action: 'addDoubleAddon',
  label: 'Двойной Add-on (x2)',
  sign: 'x2',
  suits: hasNoAddon,
}
export const ADD_REENTRY_AND_ADDON: RowAction = {
  action: 'addReentryAndAddon',
  label: 'Re-entry + Add-on',
  sign: 'RE+A',
  suits: hasNoAddon,
}
export const UNDO_ADDON: RowAction = {
  action: 'undoAddon',
  label: 'Убрать доп. набор',
  sign: '−',
  suits: hasAddon,
}
/** He has one already: only that can be taken back. */
export const CANCEL_ADDONS: RowAction = {
  action: 'cancelAddons',
  label: 'Отменить аддон',
  sign: (entry) => (addonCount(entry) === 2 ? 'A x2' : 'A'),
  phoneSign: 'A',
  suits: hasAddon,
}
