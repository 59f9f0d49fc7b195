/*
 * Defines the tabs of the club director screen and the data their screens share. ClubTD builds one
 * ClubDirectorPanel and PanelScreen receives it with the open tab. Each screen is imported through
 * lazyScreen, so its module is requested by a dynamic import instead of being bundled with this
 * list.
 */
import { Armchair, Crosshair, Home, Layers, ListOrdered, Trophy, Users } from 'lucide-react'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { PanelTab, TabEntry } from '@/core/panel/tabs.ts'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import type { RunningClock } from '../../clock/engine/tournament-clock.ts'
import type { Tournament } from '../../record/queries.ts'
import type { Entry } from '../../seating/queries.ts'

/**
 * These ids are also used in code: ClubTD compares with 'main' and opens 'players', so a renamed
 * id must change there too.
 */
type ClubDirectorTab = 'main' | 'players' | 'seating' | 'blinds' | 'payouts' | 'results' | 'hunt'

/** What the club's director screen knows. */
export interface ClubDirectorPanel {
  /** As its clock stands now. */
  tournament: Tournament
  entries: Entry[]
  /**
   * Required, not optional: ClubTD renders a tab only once both the entries and the clock exist,
   * so the screens need no check.
   */
  clock: RunningClock
  openTab: OpenTab<TabEntry<ClubDirectorTab>>
}

/**
 * 'part' under keepsDetails is the same detail that PlayersTab reads and sets; the two names must
 * agree.
 */
export const CLUB_DIRECTOR_TABS: PanelTab<ClubDirectorTab, ClubDirectorPanel>[] = [
  { id: 'main', label: 'Обзор', icon: Home, Screen: lazyScreen(() => import('./TournamentMainView.tsx')) },
  {
    id: 'players',
    label: 'Игроки',
    icon: Users,
    keepsDetails: ['part'],
    Screen: lazyScreen(() => import('./PlayersTab.tsx')),
  },
  {
    id: 'seating',
    label: 'Рассадка',
    icon: Armchair,
    Screen: lazyScreen(() => import('./SeatingTab.tsx')),
  },
  {
    id: 'blinds',
    label: 'Блайнды',
    icon: Layers,
    Screen: lazyScreen(() => import('../../structures/levels/ClubBlindStructure.tsx')),
  },
  {
    id: 'payouts',
    label: 'Призы',
    icon: Trophy,
    Screen: lazyScreen(() => import('../../results/club/ClubPayouts.tsx')),
  },
  {
    id: 'results',
    label: 'Результаты',
    icon: ListOrdered,
    Screen: lazyScreen(() => import('./ResultsTab.tsx')),
  },
  {
    id: 'hunt',
    label: 'Охота',
    icon: Crosshair,
    Screen: lazyScreen(() => import('../../results/hunt/ClubBountyHunt.tsx')),
  },
]
