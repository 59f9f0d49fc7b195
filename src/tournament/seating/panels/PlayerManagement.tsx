/*
 * Runs a tournament for the platform, with tabs from registration to finishing and a row of totals
 * below them. The panel hook receives the entries, the settings and a callback for eliminations,
 * and its result feeds the tabs. The open tab is held here rather than inside the tabs, so that
 * this component can switch to the finishing tab by itself when the tournament ends.
 */
import { Stack } from '@mantine/core'
import { useDidUpdate } from '@mantine/hooks'
import { useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { calculateRpsPool } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { FinishTournament } from '../ending/FinishTournament.tsx'
import { PostToTelegram } from '../ending/PostToTelegram.tsx'
import { useEndInView } from '../ending/use-end-in-view.ts'
import { getEntryFigures } from '../entries/entry-lists.ts'
import { MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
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
import { RegisterForms } from '../register/RegisterForms.tsx'
import { type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import { ActivePlayers } from './ActivePlayers.tsx'
import { ELIMINATED_TAB, SEATING_TAB } from './common-tabs.tsx'
import { type EntryTab, EntryTabs } from './EntryTabs.tsx'
import { RegisteredPlayers } from './RegisteredPlayers.tsx'

/**
 * The shared management texts are used unchanged here, so a change to them shows in this panel
 * directly.
 */
const SETTINGS: PanelSettings = {
  texts: MANAGEMENT_TEXTS,
  viewer: 'platform',
  boughtLabel: 'Re+Доп',
  // The wording gives not turning up as the reason, which fits because removal is offered below to
  // registered players and not to those playing.
  removalText: (name) => `Игрок ${name} будет полностью удалён из турнира (не явился).`,
  // Built from the tournament's add-on state. Without add-ons neither add-on action is spread into
  // the row; with them, adding and undoing both pass through the same sale condition. ADD_REENTRY
  // is listed for eliminated players as well, beside RESTORE.
  rowActions: ({ addon, hasAddons }) => ({
    registered: [CONFIRM, REMOVE],
    playing: [
      { ...ADD_REENTRY, sign: 'Re-entry' },
      { ...UNDO_REENTRY, sign: '-Re-entry', staysPale: true },
      ...when(
        hasAddons,
        whileSold(addon, { ...ADD_ADDON, sign: 'Доп. набор' }),
        whileSold(addon, { ...UNDO_ADDON, sign: '-Доп.', staysPale: true }),
      ),
      ELIMINATE,
    ],
    eliminated: [ADD_REENTRY, RESTORE],
  }),
}

/** Tells who has won. */
const FINISH = 'finish'

/**
 * The finishing tab takes its id from the constant above, the same one the automatic switch uses,
 * so the two cannot drift apart.
 */
const TABS: EntryTab[] = [
  {
    id: 'registration',
    label: 'Регистрация',
    keepsInput: true,
    show: (panel) => <RegisterForms panel={panel} asksContacts />,
  },
  {
    id: 'pending',
    label: 'Ожидают',
    counts: 'registered',
    // The caption repeats the waiting count in words, and posting is disabled while that list is
    // empty.
    show: (panel) => (
      <RegisteredPlayers
        panel={panel}
        caption={counted(panel.lists.registered.length, PLAYERS)}
        confirmAll="Все"
        emptyText="Все зарегистрированные подтверждены"
      >
        <PostToTelegram
          tournamentId={panel.tournament.id}
          label="Telegram"
          disabled={!panel.lists.registered.length}
        />
      </RegisteredPlayers>
    ),
  },
  {
    id: 'active',
    label: 'Активные',
    counts: 'playing',
    show: (panel) => (
      <ActivePlayers panel={panel} title="Активные участники" emptyText="Зарегистрируйте участников" />
    ),
  },
  ELIMINATED_TAB,
  SEATING_TAB,
  { id: FINISH, label: 'Завершение', show: (panel) => <FinishTournament panel={panel} /> },
]

interface PlayerManagementProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  /** Somebody went out in this place; so many are left. */
  onEliminated: (name: string, place: number, remaining: number) => void
}

/** Runs the players of a tournament from the overview, from the first name to the last place. */
export function PlayerManagement({ tournament, entries, onEliminated }: PlayerManagementProps) {
  // The hook reports an elimination with the entry, the place and how many remain; the notice is
  // shown first, then the caller is told.
  const panel = useEntryPanel(tournament, entries, SETTINGS, {
    onEliminated(entry, place, remaining) {
      // With 2 remaining nothing is announced here; with 1 the organiser is told the tournament
      // can be finished.
      if (remaining <= 1) toast.info('Турнир готов к завершению', 'Остался один игрок')
      // An entry may come without a player, and the caller's signature wants a string, so a
      // missing name becomes an empty one.
      onEliminated(entry.player?.name ?? '', place, remaining)
    },
  })
  const { playing, reentries } = getEntryFigures(entries, tournament)
  const pool = calculateRpsPool(tournament, entries, usePointsPerRouble(tournament))
  // Starts undefined, which leaves the first tab to the tabs component until somebody picks one or
  // the tournament ends.
  const [part, setPart] = useState<string>()
  const end = useEndInView(panel.isOver)
  // Skips the first render, unlike a plain effect. A tournament that is already over when opened
  // therefore does not jump to the finishing tab; one that ends while open does.
  useDidUpdate(() => {
    if (panel.isOver) setPart(FINISH)
  }, [panel.isOver])
  return (
    <Stack component="section" aria-label="Игроки турнира" {...end}>
      <EntryTabs panel={panel} tabs={TABS} part={part} onPartChange={setPart} />
      <Figures
        items={[
          ['Всего', entries.length],
          ['Активных', playing],
          ['Re-entry', reentries],
          ['RPS пул', formatNumber(pool)],
        ]}
      />
    </Stack>
  )
}
