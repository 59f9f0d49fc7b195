import { Check, Layers, type LucideIcon, Plus, RotateCcw, Trash2, UserX } from 'lucide-react'
import type { OpenEntries } from '../record/entry-windows.ts'
import { addonCount, type EntryCounters, reentryCount } from '../record/fields.ts'
import type { EntryOperation } from './entries.ts'

export type EntryDeed = EntryOperation | 'confirm' | 'eliminate' | 'restore' | 'remove' | 'move'

/** Something that a list lets the director do to an entry. */
export interface Offer {
  deed: EntryDeed
  label: string
  /** The whole sentence, where the label is short. */
  title?: string
  icon?: LucideIcon
  tone?: 'danger' | 'live'
  isOff?: (entry: EntryCounters) => boolean
  /** In the row also of a player who is out; other offers wait behind it. */
  showsWhenOut?: true
  /** Whom it is offered to; without it, everybody. */
  suits?: (entry: EntryCounters) => boolean
}

export const offersTo = (entry: EntryCounters, offers: Offer[]) =>
  offers.filter((offer) => offer.suits?.(entry) ?? true)

/** By the state of an entry; the first offer is the main one. */
export interface PanelOffers {
  registered: Offer[]
  playing: Offer[]
  eliminated: Offer[]
}

const CONFIRM: Offer = { deed: 'confirm', label: 'Подтвердить', icon: Check, tone: 'live' }
const REMOVE: Offer = { deed: 'remove', label: 'Удалить', icon: Trash2, tone: 'danger' }
/** For somebody who is out: it was a mistake, or he buys back in. */
const RETURN: Offer[] = [
  { deed: 'restore', label: 'Восстановить', icon: RotateCcw },
  { deed: 'addReentry', label: 'Re-entry', icon: Plus },
]

const hasNoReentry = (entry: EntryCounters) => !reentryCount(entry)
const hasNoAddon = (entry: EntryCounters) => !addonCount(entry)

export const managementOffers = ({ addon }: Pick<OpenEntries, 'addon'>): PanelOffers => ({
  registered: [CONFIRM, REMOVE],
  playing: [
    { deed: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' },
    { deed: 'addReentry', label: 'Re-entry', icon: Plus },
    { deed: 'undoReentry', label: '-Re-entry', isOff: hasNoReentry },
    ...(addon
      ? ([
          { deed: 'addAddon', label: 'Доп. набор', icon: Layers },
          { deed: 'undoAddon', label: '-Доп.', isOff: hasNoAddon },
        ] satisfies Offer[])
      : []),
  ],
  eliminated: RETURN,
})

export const playersTabOffers = ({ addon }: Pick<OpenEntries, 'addon'>): PanelOffers => ({
  registered: [CONFIRM, REMOVE],
  playing: [
    {
      deed: 'eliminate',
      label: 'Исключить',
      title: 'Исключить игрока (с присвоением места)',
      icon: UserX,
      tone: 'danger',
    },
    { deed: 'addReentry', label: 'Re-entry', title: 'Добавить повторный вход', icon: Plus },
    {
      deed: 'undoReentry',
      label: '-Re-entry',
      title: 'Убрать повторный вход',
      isOff: hasNoReentry,
    },
    ...(addon
      ? ([
          { deed: 'addAddon', label: 'Доп. набор', title: 'Добавить дополнительный набор', icon: Layers },
        ] satisfies Offer[])
      : []),
    { ...REMOVE, title: 'Удалить из регистрации (без призовых)', tone: undefined },
  ],
  eliminated: RETURN,
})
