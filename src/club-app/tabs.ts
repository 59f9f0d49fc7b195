/*
 * Lists the screens of a club's app as data that navigation draws and opens. Each entry joins an
 * id, a label, an icon and a screen; entries with the same section string are meant to stand under
 * one heading, and the profile belongs to no section. The home screen is imported outright, while
 * the others are lazy and load when first rendered, so whatever renders them needs a Suspense
 * boundary above.
 */
import { CalendarDays, Home, Info, Phone, TrendingUp, Trophy, User } from 'lucide-react'
import { lazy } from 'react'
import type { PanelTab } from '@/core/panel/tabs.ts'
import { HomeTab } from './home/HomeTab.tsx'
import type { ClubAppScope, ClubAppTab } from './scope.ts'

const NAVIGATION = 'Навигация'
const INFORMATION = 'Информация'

/** In the order of the desktop's sidebar; a phone's bar has `CLUB_APP_TAB_BAR`. */
export const CLUB_APP_TABS: PanelTab<ClubAppTab, ClubAppScope>[] = [
  {
    id: 'home',
    label: 'Главная',
    section: NAVIGATION,
    icon: Home,
    Screen: HomeTab,
  },
  {
    id: 'tournaments',
    label: 'Турниры',
    section: NAVIGATION,
    icon: CalendarDays,
    keepsDetails: ['mine', 'format', 'view', 'month', 'day'],
    Screen: lazy(() => import('./tournaments/ClubAppTournamentsTab.tsx')),
  },
  {
    id: 'results',
    label: 'Результаты',
    section: NAVIGATION,
    icon: Trophy,
    keepsDetails: ['q', 'period'],
    Screen: lazy(() => import('./results/ClubAllResults.tsx')),
  },
  {
    id: 'rating',
    label: 'Рейтинг',
    section: NAVIGATION,
    icon: TrendingUp,
    keepsDetails: ['q', 'period'],
    Screen: lazy(() => import('./rating/RatingTab.tsx')),
  },
  {
    id: 'about',
    label: 'О клубе',
    section: INFORMATION,
    icon: Info,
    Screen: lazy(() => import('./about/AboutTab.tsx')),
  },
  {
    id: 'contacts',
    label: 'Контакты',
    section: INFORMATION,
    icon: Phone,
    Screen: lazy(() => import('./about/ClubContactsTab.tsx')),
  },
  { id: 'profile', label: 'Профиль', icon: User, Screen: lazy(() => import('./ProfileTab.tsx')) },
]

/**
 * Leaves out the two information tabs, 'about' and 'contacts'. An id put here should also have an
 * entry in the list above, which holds its label and screen.
 */
export const CLUB_APP_TAB_BAR: ClubAppTab[] = ['home', 'tournaments', 'results', 'rating', 'profile']
