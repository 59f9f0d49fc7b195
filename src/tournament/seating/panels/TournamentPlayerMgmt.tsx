/*
 * Gives the platform a tabbed view of a tournament's players, starting with an overview of field
 * and money. It supplies its own message texts, action labels and tabs, and leaves the work to the
 * panel hook and the tabs component. Which tab is open can be controlled from outside, since those
 * props are passed straight through.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import { PostToTelegram } from '../ending/PostToTelegram.tsx'
import { type EntryTexts, MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import {
  ADD_ADDON,
  ADD_REENTRY,
  CONFIRM,
  ELIMINATE,
  REMOVE,
  RESTORE,
  UNDO_ADDON,
  UNDO_REENTRY,
  when,
  whileSold,
} from '../entries/row-actions.ts'
import type { Entry } from '../queries.ts'
import { type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import { ACTIVE_TAB, ELIMINATED_TAB, OVERVIEW_TAB, SEATING_TAB } from './common-tabs.tsx'
import { EliminatedPlayers } from './EliminatedPlayers.tsx'
import { type EntryTab, EntryTabs } from './EntryTabs.tsx'
import { ExpectedPlayers } from './ExpectedPlayers.tsx'

/**
 * Shared by adding and undoing a re-entry, so both failures read the same.
 */
const REENTRIES_FAILED = 'Не удалось обновить повторные входы'
const STOCK_ADDED = 'Участник получил дополнительный инвентарь'

/**
 * Overrides five messages and inherits the rest, among them those for eliminating a player and
 * undoing an add-on.
 */
const TEXTS: EntryTexts = {
  ...MANAGEMENT_TEXTS,
  confirm: {
    done: ({ name }) => ['Статус обновлен', `${name} отмечен как активный участник`],
    failed: 'Не удалось обновить статус',
  },
  remove: {
    done: ({ name }) => ['Регистрация удалена', `${name} удален из списка участников`],
    failed: 'Не удалось удалить регистрацию',
  },
  addReentry: { done: () => ['Повторный вход добавлен', STOCK_ADDED], failed: REENTRIES_FAILED },
  undoReentry: { done: () => ['Повторный вход удален', 'Инвентарь убран'], failed: REENTRIES_FAILED },
  addAddon: {
    done: () => ['Дополнительный набор добавлен', STOCK_ADDED],
    failed: 'Не удалось обновить дополнительные наборы',
  },
}

/**
 * Most changes to the row actions below are to their labels; the actions themselves are the shared
 * ones, copied by spreading so the originals stay untouched.
 */
const SETTINGS: PanelSettings = {
  texts: TEXTS,
  viewer: 'platform',
  boughtLabel: 'Re-entry + Add-on',
  // Two wordings are needed because removal is offered both to registered players and to those
  // playing. For the latter it must be told apart from elimination, which assigns a place.
  removalText: (name, isPlaying) =>
    isPlaying
      ? `Игрок ${name} будет удален из списка участников без присвоения призового места.`
      : `Игрок ${name} будет удален из списка зарегистрированных. Он не пришел на турнир и не будет учитываться в призовых местах.`,
  // Adding an add-on passes through the sale condition, while undoing one depends solely on the
  // tournament having add-ons. Eliminating and removing stand side by side for a playing entry, so
  // their labels spell out whether a place is given.
  rowActions: ({ addon, hasAddons }) => ({
    registered: [CONFIRM, REMOVE],
    playing: [
      { ...ADD_REENTRY, label: 'Добавить повторный вход' },
      { ...UNDO_REENTRY, label: 'Убрать повторный вход', staysPale: true },
      ...when(hasAddons, whileSold(addon, { ...ADD_ADDON, label: 'Добавить дополнительный набор' }), {
        ...UNDO_ADDON,
        label: 'Убрать дополнительный набор',
      }),
      { ...ELIMINATE, label: 'Исключить игрока (с присвоением места)' },
      { ...REMOVE, label: 'Удалить из регистрации (без призовых)' },
    ],
    eliminated: [ADD_REENTRY, RESTORE],
  }),
}

/**
 * The eliminated tab keeps its shared id and label but replaces the content, since this view
 * passes its own sorting direction. The replacement must follow the spread to take effect.
 */
const TABS: EntryTab[] = [
  OVERVIEW_TAB,
  {
    id: 'registration',
    label: 'Регистрация',
    counts: 'registered',
    // Posting stays available while anybody is registered or playing, so confirming the last
    // waiting player does not disable it. The button lands beside the badge of taken places.
    show: (panel) => (
      <ExpectedPlayers panel={panel}>
        <PostToTelegram
          tournamentId={panel.tournament.id}
          label="В Telegram"
          disabled={!panel.lists.registered.length && !panel.lists.playing.length}
        />
      </ExpectedPlayers>
    ),
  },
  ACTIVE_TAB,
  { ...ELIMINATED_TAB, show: (panel) => <EliminatedPlayers panel={panel} from="first out" /> },
  SEATING_TAB,
]

interface TournamentPlayerMgmtProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  /** The open part, which the page's address knows. */
  part?: string
  /**
   * Receives the id of the chosen tab, one of the ids in the table above.
   */
  onPartChange?: (part: string) => void
}

/** The field of a tournament and its money at a glance, with everything that is done to the players. */
export function TournamentPlayerMgmt(props: TournamentPlayerMgmtProps) {
  // The rest object holds the open part and its change handler. A caller that gives neither leaves
  // it without those keys, and the tabs get no outside control.
  const { tournament, entries, ...part } = props
  const panel = useEntryPanel(tournament, entries, SETTINGS)
  return (
    <section aria-label="Игроки турнира">
      <EntryTabs panel={panel} tabs={TABS} {...part} />
    </section>
  )
}
