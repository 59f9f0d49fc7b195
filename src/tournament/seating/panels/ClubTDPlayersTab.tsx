/*
 * Sets up the club's view of the entries: its wording, the buttons on each row and the tabs. These
 * are constants outside the component, so they keep their identity between renders. The component
 * hands `SETTINGS` to `useEntryPanel` and passes the resulting panel to `EntryTabs`, whose tabs
 * draw their content from it through `show`. The queue is loaded by a query of its own, and its
 * length goes to the tabs separately.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import ClubTableSeating from '../board/ClubTableSeating.tsx'
import { type Done, type EntryTexts, MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import {
  ADD_ADDON,
  ADD_REENTRY,
  CONFIRM,
  ELIMINATE,
  REMOVE,
  RETURN,
  UNDO_ADDON,
  UNDO_REENTRY,
  when,
  whileSold,
} from '../entries/row-actions.ts'
import { type Entry, useQueue } from '../queries.ts'
import { type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import { ACTIVE_TAB, ELIMINATED_TAB, OVERVIEW_TAB } from './common-tabs.tsx'
import { type EntryTab, EntryTabs } from './EntryTabs.tsx'
import { ExpectedPlayers } from './ExpectedPlayers.tsx'
import { QueuedPlayers } from './QueuedPlayers.tsx'

const received = ({ name, chips }: Done) => `${name} получил ${formatNumber(chips)} фишек`

/**
 * Starts from the shared management texts and replaces single entries, so whatever is not named
 * here keeps the common wording. The order matters: a spread placed last would undo the
 * replacements.
 */
const TEXTS: EntryTexts = {
  ...MANAGEMENT_TEXTS,
  registerExistingPlayer: { done: () => 'Участник зарегистрирован', failed: 'Ошибка регистрации' },
  registerPlayerByName: { done: () => 'Игрок добавлен', failed: 'Не удалось добавить игрока' },
  bulkRegisterPlayers: {
    // A message is either one string or a pair of strings. The second part is filled only when
    // somebody was missed.
    done: ({ count, missed }) => [
      `Добавлено ${counted(count, PLAYERS)}`,
      missed ? `${formatNumber(missed)} пропущено` : '',
    ],
    failed: 'Не удалось добавить игроков',
  },
  confirm: {
    done: ({ name }) => ['✅ Участник подтверждён', `${name} отмечен как активный`],
    failed: 'Ошибка подтверждения',
  },
  confirmMany: {
    done: ({ count }) => `✅ Подтверждено ${counted(count, PLAYERS)}`,
    failed: 'Ошибка подтверждения',
  },
  remove: {
    // One text serves single and bulk removal: above one it gives the number, otherwise the name.
    done: ({ name, count }) =>
      count > 1
        ? `🗑️ Удалено ${counted(count, ['регистрация', 'регистрации', 'регистраций'])}`
        : ['Регистрация удалена', `${name} удален из списка`],
    failed: 'Не удалось удалить регистрацию',
  },
  eliminate: {
    // Place 1 means that nobody is left to play against, so the same action announces the winner
    // instead of an exit.
    done: ({ name, place }) => (place === 1 ? ['🏆 Победитель определён!', name] : ['Игрок выбыл', name]),
    failed: 'Не удалось исключить игрока',
  },
  addReentry: { ...MANAGEMENT_TEXTS.addReentry, done: () => 'Re-entry добавлен' },
  undoReentry: { ...MANAGEMENT_TEXTS.undoReentry, done: () => 'Re-entry убран' },
  addAddon: { ...MANAGEMENT_TEXTS.addAddon, done: () => 'Доп. набор добавлен' },
  confirmAddonRequest: {
    ...MANAGEMENT_TEXTS.confirmAddonRequest,
    // Extends the shared confirmation with the chips received, and marks it when more than one set
    // was bought.
    done: (done) => [`✅ ${done.sets > 1 ? 'x2 ' : ''}Доп. набор подтвержден`, received(done)],
  },
}

const SETTINGS: PanelSettings = {
  texts: TEXTS,
  viewer: 'club',
  boughtLabel: 'RE + ADD',
  // Removal is not elimination: somebody still playing gets no place by it, and the director is
  // told so before confirming.
  removalText: (name, isPlaying) =>
    isPlaying
      ? `Игрок ${name} будет удален без присвоения призового места.`
      : `Игрок ${name} будет удален из списка зарегистрированных.`,
  // The buttons for each list, in the order written. Those for re-entries and add-ons depend on
  // whether the tournament has them, and adding one also on its sale through `whileSold`; the undo
  // buttons are not tied to the sale. Spreading `ADD_ADDON` and `REMOVE` changes the label in a
  // copy and leaves the shared actions as they are.
  rowActions: ({ reentry, addon, hasReentries, hasAddons }) => ({
    registered: [CONFIRM, REMOVE],
    playing: [
      ...when(hasReentries, whileSold(reentry, ADD_REENTRY), UNDO_REENTRY),
      ...when(hasAddons, whileSold(addon, { ...ADD_ADDON, label: 'Addon' }), UNDO_ADDON),
      ELIMINATE,
      { ...REMOVE, label: 'Удалить регистрацию' },
    ],
    eliminated: [...when(hasReentries, whileSold(reentry, ADD_REENTRY)), RETURN],
  }),
}

/**
 * The order here is the order of the tabs. `id` is what names a tab, while `counts` names the list
 * whose size belongs to it; seating has none.
 */
const TABS: EntryTab[] = [
  OVERVIEW_TAB,
  {
    id: 'registration',
    label: 'Регистрация',
    counts: 'registered',
    show: (panel) => (
      <ExpectedPlayers panel={panel} confirmAll="Подтвердить всех" isSelectable allStartAfresh />
    ),
  },
  {
    id: 'queue',
    label: 'Очередь',
    counts: 'queued',
    show: (panel) => <QueuedPlayers panel={panel} />,
  },
  ACTIVE_TAB,
  ELIMINATED_TAB,
  {
    id: 'seating',
    label: 'Рассадка',
    show: ({ tournament, entries }) => <ClubTableSeating tournament={tournament} entries={entries} />,
  },
]

interface ClubTDPlayersTabProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  part?: string
  onPartChange?: (part: string) => void
}

/** The entries of a club's tournament: who comes, who waits for a place, who plays and who is out. */
export function ClubTDPlayersTab({ tournament, entries, ...part }: ClubTDPlayersTabProps) {
  const panel = useEntryPanel(tournament, entries, SETTINGS)
  // Until the query has answered, `queue.data` is undefined and so is the count handed on, which
  // keeps an unknown queue distinct from an empty one.
  const queue = useQueue(tournament.id)
  return (
    <section aria-label="Игроки турнира">
      <EntryTabs panel={panel} tabs={TABS} queued={queue.data?.length} {...part} />
    </section>
  )
}
