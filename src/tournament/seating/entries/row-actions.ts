import { ArrowLeftRight, Check, type LucideIcon, RotateCcw, Trash2, UserX } from 'lucide-react'
import { type EntryViewer, type OpenEntries, openEntries } from '../../record/entry-windows.ts'
import { addonCount, type EntryCounters, lastAddonLevel, reentryCount } from '../../record/fields.ts'
import { allowsReentry } from '../../record/formats.ts'
import type { EntryOperation } from './entries.ts'

export type EntryAction = EntryOperation | 'confirm' | 'eliminate' | 'restore' | 'remove' | 'move'

/** Something that a list lets the director do to an entry. */
export interface RowAction {
  action: EntryAction
  label: string
  /** The whole sentence, where the label is short. */
  title?: string
  icon?: LucideIcon
  tone?: 'danger' | 'live'
  /** In the row also of a player who is out; other actions wait behind it. */
  showsWhenOut?: true
  /** Whom it is offered to; without it, everybody. */
  suits?: (entry: EntryCounters) => boolean
}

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
}

type Tournament = Parameters<typeof openEntries>[0]

export const salesOf = (tournament: Tournament, viewer: EntryViewer): Sales => {
  const sellsEntries = viewer === 'platform' || allowsReentry(tournament.tournament_format)
  return {
    ...openEntries(tournament, viewer),
    hasReentries: sellsEntries,
    hasAddons: sellsEntries && lastAddonLevel(tournament) > 0,
  }
}

export const when = (isOffered: boolean, ...actions: RowAction[]) => (isOffered ? actions : [])

const hasReentry = (entry: EntryCounters) => reentryCount(entry) > 0
const hasAddon = (entry: EntryCounters) => addonCount(entry) > 0
export const hasNoAddon = (entry: EntryCounters) => !hasAddon(entry)

export const CONFIRM: RowAction = { action: 'confirm', label: 'Подтвердить', icon: Check, tone: 'live' }
export const REMOVE: RowAction = { action: 'remove', label: 'Удалить', icon: Trash2, tone: 'danger' }
export const ELIMINATE: RowAction = { action: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' }
export const RESTORE: RowAction = { action: 'restore', label: 'Восстановить', icon: RotateCcw }
export const MOVE: RowAction = { action: 'move', label: 'Переместить', icon: ArrowLeftRight }
export const ADD_REENTRY: RowAction = { action: 'addReentry', label: 'Re-entry' }
export const UNDO_REENTRY: RowAction = { action: 'undoReentry', label: 'Убрать RE', suits: hasReentry }
export const ADD_ADDON: RowAction = { action: 'addAddon', label: 'Доп. набор' }
export const UNDO_ADDON: RowAction = { action: 'undoAddon', label: 'Убрать доп. набор', suits: hasAddon }
export const CANCEL_ADDONS: RowAction = { action: 'cancelAddons', label: 'Отменить аддон', suits: hasAddon }
