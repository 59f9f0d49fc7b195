/*
 * Four constant tab descriptions. Nothing is rendered until somebody calls show with a panel, and
 * what appears comes from that panel, so one object can serve many panels at once. Three tabs hand
 * the panel on whole; the seating tab takes only the tournament and its entries from it.
 */
import { TableSeating } from '../board/TableSeating.tsx'
import { ActivePlayers } from './ActivePlayers.tsx'
import { EliminatedPlayers } from './EliminatedPlayers.tsx'
import { EntryOverview } from './EntryOverview.tsx'
import type { EntryTab } from './EntryTabs.tsx'

/** The parts that several panels have alike. */
export const OVERVIEW_TAB: EntryTab = {
  id: 'overview',
  label: 'Обзор',
  show: (panel) => <EntryOverview panel={panel} />,
}

export const ACTIVE_TAB: EntryTab = {
  id: 'active',
  label: 'Активные',
  counts: 'playing',
  show: (panel) => (
    <ActivePlayers
      panel={panel}
      isNumbered
      emptyText="Подтвердите тех, кто пришёл, на вкладке «Регистрация»"
    />
  ),
}

export const ELIMINATED_TAB: EntryTab = {
  id: 'eliminated',
  label: 'Выбывшие',
  counts: 'eliminated',
  show: (panel) => <EliminatedPlayers panel={panel} />,
}

export const SEATING_TAB: EntryTab = {
  id: 'seating',
  label: 'Рассадка',
  show: ({ tournament, entries }) => <TableSeating tournament={tournament} entries={entries} />,
}
