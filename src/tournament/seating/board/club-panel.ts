import { ArrowLeftRight, RotateCcw, Trash2, UserX } from 'lucide-react'
import { formatSigned } from '@/ui/format.ts'
import type { OpenEntries } from '../../record/entry-windows.ts'
import { addonCount, type EntryCounters, reentryCount } from '../../record/fields.ts'
import { CLUB_PANEL } from '../boards.ts'
import { atSeat, type Done, MANAGEMENT_TEXTS } from '../entry-texts.ts'
import type { PanelRowActions, RowAction } from '../row-actions.ts'
import { CLUB_PANEL_TEXTS } from './board-texts.ts'
import type { BoardSettings } from './use-seating-board.ts'

const chipsOf = ({ chips }: Done) => `${formatSigned(chips)} фишек`

export const CLUB_PANEL_SETTINGS: BoardSettings = {
  board: CLUB_PANEL,
  texts: CLUB_PANEL_TEXTS,
  entries: {
    removalTitle: (name) => `Удалить ${name}?`,
    removalText: () => 'Игрок будет удалён из турнира без призового места.',
    texts: {
      ...MANAGEMENT_TEXTS,
      eliminate: { ...MANAGEMENT_TEXTS.eliminate, done: () => 'Игрок выбыл' },
      remove: { ...MANAGEMENT_TEXTS.remove, done: ({ name }) => ['Удалён', name] },
      move: { ...MANAGEMENT_TEXTS.move, done: ({ to }) => ['Пересадка', atSeat(to)] },
      restore: {
        ...MANAGEMENT_TEXTS.restore,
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
        done: ({ name, sets }) => `✅ ${sets > 1 ? 'x2 ' : ''}Доп. набор: ${name}`,
      },
      confirmRequests: {
        ...MANAGEMENT_TEXTS.confirmRequests,
        done: ({ name, count }) =>
          count > 1 ? `✅ Подтверждено запросов: ${count}` : `✅ RE + Доп. набор: ${name}`,
      },
      rejectReentryRequest: { ...MANAGEMENT_TEXTS.rejectReentryRequest, done: () => 'Запрос отклонён' },
      rejectAddonRequest: { ...MANAGEMENT_TEXTS.rejectAddonRequest, done: () => 'Запрос отклонён' },
      rejectRequests: { ...MANAGEMENT_TEXTS.rejectRequests, done: () => 'Запрос отклонён' },
      cancelAddons: {
        ...MANAGEMENT_TEXTS.cancelAddons,
        done: (done) => ['Аддон отменён', `${chipsOf(done)} (x${-done.sets})`],
      },
    },
  },
}

const hasReentry = (entry: EntryCounters) => reentryCount(entry) > 0
const hasAddon = (entry: EntryCounters) => addonCount(entry) > 0
const hasNoAddon = (entry: EntryCounters) => !hasAddon(entry)

const REENTRY: RowAction = { action: 'addReentry', label: 'RE', title: 'Re-entry' }

const onlyIf = (isOpen: boolean, rowAction: RowAction): RowAction[] => (isOpen ? [rowAction] : [])

/** What a club's director does with a player: what the tournament sells right now, and his seat. */
export const clubRowActions = (
  { reentry, addon, doubleAddon }: OpenEntries,
  isFreezeout: boolean,
): Omit<PanelRowActions, 'registered'> => ({
  playing: [
    { action: 'eliminate', label: 'Исключить', icon: UserX, tone: 'danger' },
    { action: 'move', label: '', title: 'Переместить', icon: ArrowLeftRight },
    ...onlyIf(reentry, REENTRY),
    ...onlyIf(addon, { action: 'addAddon', label: 'A', title: 'Add-on', suits: hasNoAddon }),
    ...onlyIf(doubleAddon, {
      action: 'addDoubleAddon',
      label: 'x2',
      title: 'Двойной Add-on (x2)',
      suits: hasNoAddon,
    }),
    ...onlyIf(reentry && addon, {
      action: 'addReentryAndAddon',
      label: 'RE+A',
      title: 'Re-entry + Add-on',
      suits: hasNoAddon,
    }),
    ...onlyIf(!isFreezeout, { action: 'undoReentry', label: '−RE', title: 'Убрать RE', suits: hasReentry }),
    { action: 'cancelAddons', label: '−A', title: 'Отменить аддон', suits: hasAddon },
    { action: 'remove', label: '', title: 'Удалить', icon: Trash2 },
  ],
  eliminated: [
    { action: 'restore', label: 'Верн.', title: 'Вернуть', icon: RotateCcw, showsWhenOut: true },
    ...onlyIf(reentry, REENTRY),
  ],
})
