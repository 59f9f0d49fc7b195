/*
 * Declares the tabs of the club's panel as data: id, label, section, icon and the screen to show.
 * Each screen is loaded through `lazy`, so its code is fetched when it is first rendered, and the
 * imported module must have the component as its default export. The wrapping happens once, as the
 * module loads; doing it during a render would make a new component type each time and lose the
 * screen's state. The planned entries pass through withScreens, whose result is the exported list.
 */
import {
  BellRing,
  CalendarDays,
  ChartNoAxesCombined,
  Download,
  FileText,
  LayoutDashboard,
  LayoutTemplate,
  Medal,
  Mic,
  RefreshCw,
  Scale,
  ScrollText,
  Search,
  Send,
  Settings,
  SlidersHorizontal,
  TrendingUp,
  Trophy,
  UserCog,
  Users,
  Wallet,
} from 'lucide-react'
import { lazy } from 'react'
import type { PanelTab, PlannedTab } from '@/core/panel/tabs.ts'
import { withScreens } from '@/core/site/site.ts'
import type { ClubAdminTab, ClubPanel } from './panel.ts'
import { withChosenTournament, withTournament } from './with-tournaments.tsx'

/**
 * Section names are plain text shared by the entries, so a constant keeps the tabs of one section
 * from splitting over a typing slip. The entries of a section stand together and in the order they
 * are to appear, so a new tab belongs beside its neighbours. No tab in this section sets a `role`.
 */
const MAIN = 'Основное'
/**
 * Tools that work on one tournament are wrapped: `voice` in withTournament, and `ratings`,
 * `analysis`, `rps` and `export` in withChosenTournament, where all but `rps` set `looksBack`. The
 * id `telegram` is also written into the address that useTokenWarning navigates to, and
 * askToDelete mentions the «Синхронизация» tab by its label, so renaming either means changing
 * those places too.
 */
const TOOLS = 'Инструменты'
/**
 * Each tab in this section sets a `role`: vovivudu for `audit` and `content`, admin for `staff`,
 * owner for the others. An admin can therefore open the staff page, while its buttons and menus
 * stay with the owner. `hasForms` is set on the tabs here except `audit` and `staff`, so a new tab
 * has to decide on both fields.
 */
const MANAGEMENT = 'Управление'

/** In the order of the navigation: «Основное», «Инструменты», «Управление». `role` is the least that sees a tab. */
export const CLUB_ADMIN_TABS: PanelTab<ClubAdminTab, ClubPanel>[] = withScreens<
  PlannedTab<ClubAdminTab, ClubPanel>
>([
  {
    id: 'overview',
    label: 'Дашборд',
    section: MAIN,
    icon: LayoutDashboard,
    Screen: lazy(() => import('./overview/ClubOverview.tsx')),
  },
  {
    id: 'tournaments',
    label: 'Турниры',
    section: MAIN,
    icon: Trophy,
    Screen: lazy(() => import('./tournaments/ClubTournamentsTab.tsx')),
  },
  {
    id: 'players',
    label: 'Игроки',
    section: MAIN,
    icon: Users,
    Screen: lazy(() => import('./players/ClubPlayersTab.tsx')),
  },
  {
    id: 'leaderboard',
    label: 'Лидерборд',
    section: MAIN,
    icon: Medal,
    Screen: lazy(() => import('./leaderboard/ClubRatingTab.tsx')),
  },
  {
    id: 'schedule',
    label: 'Расписание',
    section: MAIN,
    icon: CalendarDays,
    Screen: lazy(() => import('./schedule/ClubScheduleTab.tsx')),
  },
  {
    id: 'finance',
    label: 'Финансы',
    section: MAIN,
    icon: Wallet,
    Screen: lazy(() => import('./finance/ClubFinanceDashboard.tsx')),
  },
  {
    id: 'voice',
    label: 'Голос',
    section: TOOLS,
    icon: Mic,
    Screen: withTournament(
      lazy(() => import('./VoiceTab.tsx')),
      { title: 'Голосовое управление' },
    ),
  },
  {
    id: 'ratings',
    label: 'Рейтинги',
    section: TOOLS,
    icon: TrendingUp,
    Screen: withChosenTournament(
      lazy(() => import('./ratings/RatingsTab.tsx')),
      { title: 'Рейтинги', looksBack: true },
    ),
  },
  {
    id: 'analysis',
    label: 'Анализ',
    section: TOOLS,
    icon: ChartNoAxesCombined,
    Screen: withChosenTournament(
      lazy(() => import('./ratings/AnalysisTab.tsx')),
      { title: 'Анализ', looksBack: true },
    ),
  },
  {
    id: 'rps',
    label: 'RPS',
    section: TOOLS,
    icon: SlidersHorizontal,
    Screen: withChosenTournament(
      lazy(() => import('./ratings/RpsTab.tsx')),
      { title: 'RPS' },
    ),
  },
  {
    id: 'templates',
    label: 'Шаблоны',
    section: TOOLS,
    icon: LayoutTemplate,
    Screen: lazy(() => import('./TemplatesTab.tsx')),
  },
  {
    id: 'telegram',
    label: 'Telegram',
    section: TOOLS,
    icon: Send,
    role: 'vovivudu',
    Screen: lazy(() => import('@/club-site/telegram/ClubTelegramIntegration.tsx')),
  },
  {
    id: 'sync',
    label: 'Синхронизация',
    section: TOOLS,
    icon: RefreshCw,
    Screen: lazy(() => import('./tournaments/PublicationTab.tsx')),
  },
  {
    id: 'export',
    label: 'Экспорт',
    section: TOOLS,
    icon: Download,
    Screen: withChosenTournament(
      lazy(() => import('./export/ClubDataExportTab.tsx')),
      {
        title: 'Экспорт данных',
        caption: 'Выгрузка статистики и списков в CSV',
        looksBack: true,
      },
    ),
  },
  {
    id: 'push',
    label: 'Push-уведомления',
    section: MANAGEMENT,
    icon: BellRing,
    role: 'owner',
    hasForms: true,
    Screen: lazy(() => import('@/club-site/push/ClubPushTab.tsx')),
  },
  {
    id: 'audit',
    label: 'Аудит',
    section: MANAGEMENT,
    icon: ScrollText,
    role: 'vovivudu',
    Screen: lazy(() => import('./audit/ClubAuditLog.tsx')),
  },
  {
    id: 'staff',
    label: 'Персонал',
    section: MANAGEMENT,
    icon: UserCog,
    role: 'admin',
    Screen: lazy(() => import('./staff/ClubStaff.tsx')),
  },
  {
    id: 'content',
    label: 'Контент',
    section: MANAGEMENT,
    icon: FileText,
    role: 'vovivudu',
    hasForms: true,
    Screen: lazy(() => import('@/club-site/content/ClubContentManager.tsx')),
  },
  {
    id: 'seo',
    label: 'SEO',
    section: MANAGEMENT,
    icon: Search,
    role: 'owner',
    hasForms: true,
    Screen: lazy(() => import('@/club-site/seo/ClubSeoSettings.tsx')),
  },
  {
    id: 'legal',
    label: 'Юр. документы',
    section: MANAGEMENT,
    icon: Scale,
    role: 'owner',
    hasForms: true,
    Screen: lazy(() => import('@/club-site/legal/ClubLegalDocuments.tsx')),
  },
  {
    id: 'settings',
    label: 'Настройки',
    section: MANAGEMENT,
    icon: Settings,
    role: 'owner',
    hasForms: true,
    Screen: lazy(() => import('./settings/ClubSettingsTab.tsx')),
  },
])
