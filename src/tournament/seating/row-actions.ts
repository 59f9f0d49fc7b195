import { ArrowLeftRight, Check, Layers, type LucideIcon, Plus, RotateCcw, Trash2, UserX } from 'lucide-react'
import { type EntryViewer, type OpenEntries, openEntries } from '../record/entry-windows.ts'
import { addonCount, type EntryCounters, lastAddonLevel, reentryCount } from '../record/fields.ts'
import { allowsReentry } from '../record/formats.ts'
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
  isOff?: (entry: EntryCounters) => boolean
  /** In the row also of a player who is out; other actions wait behind it. */
  showsWhenOut?: true
  /** Whom it is offered to; without it, everybody. */
  suits?: (entry: EntryCounters) => boolean
  /** Not sold at this level. Its place stays empty, so that the other buttons don't move when it comes. */
  isClosed?: boolean
}

export const isOffered = (entry: EntryCounters, { suits, isClosed }: RowAction) =>
  !isClosed && (suits?.(entry) ?? true)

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

export const salesOf = (tournament: Tournament, viewer: EntryViewer): Sales => {
  const sellsEntries = viewer === 'platform' || allowsReentry(tournament.tournament_format)
  const hasAddons = sellsEntries && lastAddonLevel(tournament) > 0
  return {
    ...openEntries(tournament, viewer),
    hasReentries: sellsEntries,
    hasAddons,
    hasDoubleAddons: hasAddons && Boolean(tournament.additional_x2_enabled),
  }
}

/** Its button has a place in tournaments that sell it, and is there while they do. */
export const whileSold = (isSoldEver: boolean, isOpen: boolean, rowAction: RowAction): RowAction[] =>
  isSoldEver ? [{ ...rowAction, isClosed: !isOpen }] : []

export const hasReentry = (entry: EntryCounters) => reentryCount(entry) > 0
export const hasNoReentry = (entry: EntryCounters) => !hasReentry(entry)
export const hasAddon = (entry: EntryCounters) => addonCount(entry) > 0
export const hasNoAddon = (entry: EntryCounters) => !hasAddon(entry)

export const CONFIRM: RowAction = { action: 'confirm', label: 'Подтвердить', icon: Check, tone: 'live' }
export const REMOVE: RowAction = { action: 'remove', label: 'Удалить', icon: Trash2, tone: 'danger' }
export const ELIMINATE: RowAction = { action: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' }
export const RESTORE: RowAction = { action: 'restore', label: 'Восстановить', icon: RotateCcw }
export const ADD_REENTRY: RowAction = { action: 'addReentry', label: 'Re-entry', icon: Plus }
export const ADD_ADDON: RowAction = { action: 'addAddon', label: 'Доп. набор', icon: Layers }
export const MOVE: RowAction = { action: 'move', label: 'Переместить', icon: ArrowLeftRight }
