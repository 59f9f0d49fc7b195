import { Check, Layers, type LucideIcon, Plus, RotateCcw, Trash2, UserX } from 'lucide-react'
import type { OpenEntries } from '../record/entry-windows.ts'
import { addonCount, type EntryCounters, reentryCount } from '../record/fields.ts'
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
}

export const actionsFor = (entry: EntryCounters, rowActions: RowAction[]) =>
  rowActions.filter((rowAction) => rowAction.suits?.(entry) ?? true)

/** By the state of an entry; the first action is the main one. */
export interface PanelRowActions {
  registered: RowAction[]
  playing: RowAction[]
  eliminated: RowAction[]
}

const CONFIRM: RowAction = { action: 'confirm', label: 'Подтвердить', icon: Check, tone: 'live' }
const REMOVE: RowAction = { action: 'remove', label: 'Удалить', icon: Trash2, tone: 'danger' }
/** For somebody who is out: it was a mistake, or he buys back in. */
const RETURN: RowAction[] = [
  { action: 'restore', label: 'Восстановить', icon: RotateCcw },
  { action: 'addReentry', label: 'Re-entry', icon: Plus },
]

const hasNoReentry = (entry: EntryCounters) => !reentryCount(entry)
const hasNoAddon = (entry: EntryCounters) => !addonCount(entry)

export const managementRowActions = ({ addon }: Pick<OpenEntries, 'addon'>): PanelRowActions => ({
  registered: [CONFIRM, REMOVE],
  playing: [
    { action: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' },
    { action: 'addReentry', label: 'Re-entry', icon: Plus },
    { action: 'undoReentry', label: '-Re-entry', isOff: hasNoReentry },
    ...(addon
      ? ([
          { action: 'addAddon', label: 'Доп. набор', icon: Layers },
          { action: 'undoAddon', label: '-Доп.', isOff: hasNoAddon },
        ] satisfies RowAction[])
      : []),
  ],
  eliminated: RETURN,
})

export const playersTabRowActions = ({ addon }: Pick<OpenEntries, 'addon'>): PanelRowActions => ({
  registered: [CONFIRM, REMOVE],
  playing: [
    {
      action: 'eliminate',
      label: 'Исключить',
      title: 'Исключить игрока (с присвоением места)',
      icon: UserX,
      tone: 'danger',
    },
    { action: 'addReentry', label: 'Re-entry', title: 'Добавить повторный вход', icon: Plus },
    {
      action: 'undoReentry',
      label: '-Re-entry',
      title: 'Убрать повторный вход',
      isOff: hasNoReentry,
    },
    ...(addon
      ? ([
          { action: 'addAddon', label: 'Доп. набор', title: 'Добавить дополнительный набор', icon: Layers },
        ] satisfies RowAction[])
      : []),
    { ...REMOVE, title: 'Удалить из регистрации (без призовых)', tone: undefined },
  ],
  eliminated: RETURN,
})
