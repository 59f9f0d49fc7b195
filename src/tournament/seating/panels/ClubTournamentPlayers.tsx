/*
 * Shows a club one tournament's entries: a row of totals above tabs for registering, confirming,
 * playing, eliminated and seating. The entries are loaded first, and the inner component mounts
 * once they are there, because its hook takes them as an argument. That hook combines tournament,
 * entries and the constant settings into one panel object, which supplies the totals with their
 * lists and is handed to the open tab's content. The settings decide which actions a row offers
 * and which messages follow a write; the tab table decides what is drawn where.
 */
import { Stack } from '@mantine/core'
import type { Tables } from '@/core/backend/database.types.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { counted, formatRubles, formatSigned, PLAYERS } from '@/ui/text/format.ts'
import { addonCount, reentryCount } from '../../record/fields.ts'
import { getEntryFigures } from '../entries/entry-lists.ts'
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
} from '../entries/row-actions.ts'
import { type Entry, useEntries } from '../queries.ts'
import { RegisterForms } from '../register/RegisterForms.tsx'
import { type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import { ActivePlayers } from './ActivePlayers.tsx'
import { SEATING_TAB } from './common-tabs.tsx'
import { EliminatedPlayers } from './EliminatedPlayers.tsx'
import { type EntryTab, EntryTabs } from './EntryTabs.tsx'
import { RegisteredPlayers } from './RegisteredPlayers.tsx'

/**
 * Takes the whole result of a write and reads the chips alone, so re-entry and add-on messages
 * share one wording. The noun is fixed and does not change its ending with the number.
 */
const chipsOf = ({ chips }: Done) => `${formatSigned(chips)} фишек`

/**
 * The shared texts are spread first, so a key repeated below replaces the shared one entirely, its
 * success and failure wording together. Moving the spread to the end would undo these overrides.
 */
const TEXTS: EntryTexts = {
  ...MANAGEMENT_TEXTS,
  registerPlayerByName: { done: ({ name }) => `${name} зарегистрирован`, failed: 'Ошибка регистрации' },
  bulkRegisterPlayers: {
    // A bulk registration can succeed in part, so names that were missed are reported in the
    // success message, next to the number registered.
    done: ({ count, missed }) => `Зарегистрировано: ${count}, Ошибок: ${missed}`,
    failed: 'Ошибка регистрации',
  },
  confirm: { done: () => 'Игрок подтверждён', failed: 'Ошибка подтверждения' },
  confirmMany: {
    // Russian needs three noun forms, as for 1, 2 and 5, so all three are listed in that order.
    done: ({ count }) => counted(count, ['игрок подтверждён', 'игрока подтверждено', 'игроков подтверждено']),
    failed: 'Ошибка подтверждения',
  },
  remove: {
    // The result's shape depends on the number removed. With a count of 3 it is a pair, the number
    // first and the name text second; with a count of 1 it is a single sentence around the name.
    done: ({ name, count }) =>
      count > 1 ? [`Удалено ${counted(count, PLAYERS)}`, name] : `${name} удалён из турнира`,
    failed: 'Ошибка удаления',
  },
  eliminate: { done: ({ name, place }) => `${name} выбыл на ${place} месте`, failed: 'Ошибка исключения' },
  addReentry: { done: (done) => `Re-entry: ${chipsOf(done)}`, failed: 'Ошибка обновления re-entry' },
  undoReentry: { done: () => 'Re-entry отменён', failed: 'Ошибка обновления re-entry' },
  addAddon: { done: (done) => `Add-on: ${chipsOf(done)}`, failed: 'Ошибка обновления add-on' },
  undoAddon: { done: () => 'Add-on отменён', failed: 'Ошибка обновления add-on' },
  confirmReentryRequest: {
    done: (done) => `Re-entry подтвержден: ${done.name} ${chipsOf(done)}`,
    failed: 'Ошибка подтверждения re-entry',
  },
  confirmAddonRequest: {
    done: (done) => `Add-on подтвержден: ${done.name} ${chipsOf(done)}`,
    failed: 'Ошибка подтверждения add-on',
  },
  rejectReentryRequest: { done: () => 'Re-entry отклонён', failed: 'Не удалось отклонить запрос' },
  rejectAddonRequest: { done: () => 'Add-on отклонён', failed: 'Не удалось отклонить запрос' },
}

/**
 * Kept outside the component, so renders pass the same object to the panel hook instead of a new
 * one.
 */
const SETTINGS: PanelSettings = {
  texts: TEXTS,
  viewer: 'club',
  grantedWhenUnset: 10_000,
  hasShortRows: true,
  answersBothAtOnce: true,
  requestsTitle: 'Заявки',
  removalText: (name) => `${name} будет удалён из турнира.`,
  // Whoever corrects a list afterwards isn't bound to the level at which something is sold.
  rowActions: () => ({
    registered: [CONFIRM, REMOVE],
    playing: [
      { ...UNDO_REENTRY, lead: 'RE', staysPale: true },
      { ...ADD_REENTRY, sign: '+', lead: reentryCount },
      { ...UNDO_ADDON, lead: 'A', staysPale: true },
      { ...ADD_ADDON, sign: '+', lead: addonCount },
      ELIMINATE,
    ],
    eliminated: [ADD_REENTRY, RETURN],
  }),
}

/**
 * The order here is the order of the tabs. An entry with a list named in its counts gets that
 * list's length after its label, so 4 waiting players give "Ожидают (4)".
 */
const TABS: EntryTab[] = [
  {
    id: 'register',
    label: 'Регистрация',
    keepsInput: true,
    show: (panel) => <RegisterForms panel={panel} />,
  },
  {
    id: 'pending',
    label: 'Ожидают',
    counts: 'registered',
    // The two strings in selectedActions are positional: confirm first, remove second. Swapping
    // them would put the wrong label on a destructive button.
    show: (panel) => (
      <RegisteredPlayers
        panel={panel}
        confirmAll="Подтвердить всех"
        isSelectable
        selectedActions={['Подтвердить выбранных', 'Удалить выбранных']}
      />
    ),
  },
  {
    id: 'active',
    label: 'Активные',
    counts: 'playing',
    show: (panel) => <ActivePlayers panel={panel} filtersTables />,
  },
  {
    id: 'eliminated',
    label: 'Выбыли',
    counts: 'eliminated',
    show: (panel) => <EliminatedPlayers panel={panel} title="Результаты турнира" />,
  },
  SEATING_TAB,
]

/** The entries of one tournament, handled from the club's roster. */
export function ClubTournamentPlayers({ tournament }: { tournament: Tables<'tournaments'> }) {
  const query = useEntries(tournament.id)
  // The key ties the inner component to the tournament's id, so switching to another tournament
  // mounts it anew and local state is not carried across.
  return (
    <QueryState query={query} failed="Не удалось загрузить участников">
      {(entries) => <Panel key={tournament.id} tournament={tournament} entries={entries} />}
    </QueryState>
  )
}

function Panel({ tournament, entries }: { tournament: Tables<'tournaments'>; entries: Entry[] }) {
  const panel = useEntryPanel(tournament, entries, SETTINGS)
  // Works on the full entry list, while the three list lengths below come from the panel's own
  // split of it.
  const { reentries, fees, tickets } = getEntryFigures(entries, tournament)
  // The ticket row is spread in conditionally: with 0 tickets an empty array adds nothing, so no
  // row with a zero appears.
  return (
    <Stack component="section" aria-label="Игроки турнира">
      <Figures
        items={[
          ['Ожидают', panel.lists.registered.length],
          ['Активные', panel.lists.playing.length],
          ['Выбыли', panel.lists.eliminated.length],
          ['Re-entries', reentries],
          ['Призовой фонд', formatRubles(fees.total)],
          ...(tickets ? [['Вошли по билету', tickets] as const] : []),
        ]}
      />
      <EntryTabs panel={panel} tabs={TABS} />
    </Stack>
  )
}
