/*
 * Describes the tabs of the administration panel as data: their ids, their order and sections,
 * their icons and the screens behind them. The panel's sidebar and phone bar can thus be changed
 * here without touching a screen. Each screen is wrapped in `lazy`, so its code is fetched when
 * the tab is first drawn, and whoever draws it needs a `Suspense` boundary above. The wrapping is
 * done once, at module level: a component made anew at each render would lose its state each time.
 * Every imported module must have the screen as its default export.
 */
import {
  Activity,
  Archive,
  Bot,
  Brush,
  ChartColumn,
  Files,
  FileText,
  FolderOpen,
  Globe,
  Images,
  Info,
  LayoutPanelTop,
  MailPlus,
  MessageSquareQuote,
  Newspaper,
  Phone,
  ReceiptText,
  RefreshCw,
  Search,
  Settings,
  Shield,
  SlidersHorizontal,
  TrendingUp,
  Trophy,
  Users,
  Workflow,
  Zap,
} from 'lucide-react'
import { lazy } from 'react'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { PanelTab, TabEntry } from '@/core/panel/tabs.ts'

/**
 * The ids tie everything together: the entries of `ADMIN_TABS`, both phone lists and calls to
 * `openTab` are checked against this union, so a misspelt id doesn't compile. The check goes one
 * way only. An id added here without an entry in `ADMIN_TABS` raises no error, and neither does
 * the same id used twice, so a new tab needs both its id and exactly one entry. When renaming an
 * id, follow the compiler through the lists below.
 */
export type AdminTabId =
  | 'dashboard'
  | 'analytics'
  | 'performance'
  | 'security'
  | 'quick-setup'
  | 'home-editor'
  | 'about-editor'
  | 'blog-editor'
  | 'testimonials'
  | 'contact-footer'
  | 'gallery'
  | 'media'
  | 'content'
  | 'advanced-content'
  | 'tournaments'
  | 'players'
  | 'invitations'
  | 'workflows'
  | 'integrations'
  | 'telegram-config'
  | 'orange-data'
  | 'seo'
  | 'image-optimizer'
  | 'settings'
  | 'files'
  | 'backup'
  | 'smart-backup'
  | 'enhanced-performance'

/** What every tab gets: `openTab.open('players')` leads to another one. */
export interface AdminConsole {
  /**
   * Typed with the ids above, so a screen can lead only to a tab that the union knows, and a
   * removed id shows up at compile time wherever a screen still opens it.
   */
  openTab: OpenTab<TabEntry<AdminTabId>>
}

/**
 * Section names, shared as constants so that the tabs of one section carry exactly the same text.
 * In `ADMIN_TABS` the tabs of a section stand next to each other, and a new one belongs among its
 * neighbours.
 */
const OVERVIEW = 'Обзор'
/**
 * The same word is also the short label of `home-editor`, written out there, so changing one
 * leaves the other as it was.
 */
const CONTENT = 'Контент'
/**
 * Also the label of the first tab in this section, which is likewise a text of its own.
 */
const TOURNAMENTS = 'Турниры'
/**
 * Covers the workflows, the integrations, the Telegram bot and the fiscal tab.
 */
const AUTOMATION = 'Автоматизация'
/**
 * Wider than the `settings` tab that shares its name: SEO, images, files, backups and metrics are
 * listed under it as well.
 */
const SETTINGS = 'Настройки'

/** In the order of the sidebar. `title` stands there, the shorter `label` on phones. */
export const ADMIN_TABS: PanelTab<AdminTabId, AdminConsole>[] = [
  {
    id: 'dashboard',
    label: 'Дашборд',
    section: OVERVIEW,
    icon: ChartColumn,
    Screen: lazy(() => import('./dashboard/AdminDashboard.tsx')),
  },
  {
    id: 'analytics',
    label: 'Аналитика',
    section: OVERVIEW,
    icon: TrendingUp,
    Screen: lazy(() => import('./demonstrations/SiteVisits.tsx')),
  },
  {
    id: 'performance',
    title: 'Производительность',
    label: 'Скорость',
    section: OVERVIEW,
    icon: Activity,
    Screen: lazy(() => import('./demonstrations/AdminPerformanceTab.tsx')),
  },
  {
    id: 'security',
    label: 'Безопасность',
    section: OVERVIEW,
    icon: Shield,
    Screen: lazy(() => import('./security/AdminSecurityTab.tsx')),
  },
  {
    id: 'quick-setup',
    title: 'Быстрая настройка',
    label: 'Наполнение',
    section: OVERVIEW,
    icon: Zap,
    hasForms: true,
    Screen: lazy(() => import('@/cms/setup/QuickSetup.tsx')),
  },

  {
    id: 'home-editor',
    title: 'Главная страница',
    label: 'Контент',
    section: CONTENT,
    icon: LayoutPanelTop,
    hasForms: true,
    Screen: lazy(() => import('@/cms/pages/HomePageEditor.tsx')),
  },
  {
    id: 'about-editor',
    label: 'О нас',
    section: CONTENT,
    icon: Info,
    hasForms: true,
    Screen: lazy(() => import('@/cms/pages/AboutPageEditor.tsx')),
  },
  {
    id: 'blog-editor',
    label: 'Блог',
    section: CONTENT,
    icon: Newspaper,
    Screen: lazy(() => import('@/cms/blog/BlogEditor.tsx')),
  },
  {
    id: 'testimonials',
    label: 'Отзывы',
    section: CONTENT,
    icon: MessageSquareQuote,
    hasForms: true,
    Screen: lazy(() => import('@/cms/testimonials/TestimonialsEditor.tsx')),
  },
  {
    id: 'contact-footer',
    title: 'Контакты и футер',
    label: 'Контакты',
    section: CONTENT,
    icon: Phone,
    hasForms: true,
    Screen: lazy(() => import('@/cms/pages/ContactFooterEditor.tsx')),
  },
  {
    id: 'gallery',
    label: 'Галерея',
    section: CONTENT,
    icon: Images,
    Screen: lazy(() => import('@/cms/gallery/GalleryManager.tsx')),
  },
  {
    id: 'media',
    title: 'Медиабиблиотека',
    label: 'Медиа',
    section: CONTENT,
    icon: FolderOpen,
    Screen: lazy(() => import('./demonstrations/MediaLibrary.tsx')),
  },
  {
    id: 'content',
    title: 'Управление контентом',
    label: 'Тексты',
    section: CONTENT,
    icon: FileText,
    hasForms: true,
    Screen: lazy(() => import('@/cms/content/ContentManager.tsx')),
  },
  {
    id: 'advanced-content',
    title: 'Расширенный контент',
    label: 'Версии',
    section: CONTENT,
    icon: Brush,
    Screen: lazy(() => import('./demonstrations/AdminAdvancedContentTab.tsx')),
  },

  {
    id: 'tournaments',
    label: 'Турниры',
    section: TOURNAMENTS,
    icon: Trophy,
    Screen: lazy(() => import('./ToDirector.tsx')),
  },
  {
    id: 'players',
    label: 'Игроки',
    section: TOURNAMENTS,
    icon: Users,
    Screen: lazy(() => import('./players/AdminPlayersTab.tsx')),
  },
  {
    id: 'invitations',
    label: 'Приглашения',
    section: TOURNAMENTS,
    icon: MailPlus,
    Screen: lazy(() => import('@/cms/invitations/InvitationGenerator.tsx')),
  },

  {
    id: 'workflows',
    label: 'Воркфлоу',
    section: AUTOMATION,
    icon: Workflow,
    Screen: lazy(() => import('./demonstrations/AdminWorkflowsTab.tsx')),
  },
  {
    id: 'integrations',
    label: 'Интеграции',
    section: AUTOMATION,
    icon: Globe,
    hasForms: true,
    Screen: lazy(() => import('@/cms/integrations/IntegrationsManager.tsx')),
  },
  {
    id: 'telegram-config',
    title: 'Telegram Bot',
    label: 'Telegram',
    section: AUTOMATION,
    icon: Bot,
    hasForms: true,
    Screen: lazy(() => import('./telegram/TelegramBotConfigTab.tsx')),
  },
  {
    id: 'orange-data',
    label: 'Orange Data',
    section: AUTOMATION,
    icon: ReceiptText,
    hasForms: true,
    Screen: lazy(() => import('@/cms/integrations/FiscalIntegrationTab.tsx')),
  },

  {
    id: 'seo',
    label: 'SEO',
    section: SETTINGS,
    icon: Search,
    hasForms: true,
    Screen: lazy(() => import('@/cms/seo/SeoManager.tsx')),
  },
  {
    id: 'image-optimizer',
    title: 'Оптимизация изображений',
    label: 'Сжатие',
    section: SETTINGS,
    icon: SlidersHorizontal,
    Screen: lazy(() => import('./images/ImageOptimizer.tsx')),
  },
  {
    id: 'settings',
    title: 'Настройки сайта',
    label: 'Настройки',
    section: SETTINGS,
    icon: Settings,
    hasForms: true,
    Screen: lazy(() => import('@/cms/settings/SiteSettingsManager.tsx')),
  },
  {
    id: 'files',
    label: 'Файлы',
    section: SETTINGS,
    icon: Files,
    Screen: lazy(() => import('./demonstrations/FileManager.tsx')),
  },
  {
    id: 'backup',
    label: 'Бэкап',
    section: SETTINGS,
    icon: Archive,
    Screen: lazy(() => import('./demonstrations/BackupManager.tsx')),
  },
  {
    id: 'smart-backup',
    label: 'Умные бэкапы',
    section: SETTINGS,
    icon: RefreshCw,
    Screen: lazy(() => import('./demonstrations/AdminSmartBackupTab.tsx')),
  },
  {
    id: 'enhanced-performance',
    title: 'Расширенная производительность',
    label: 'Метрики',
    section: SETTINGS,
    icon: Activity,
    Screen: lazy(() => import('./demonstrations/AdminEnhancedPerformanceTab.tsx')),
  },
]

/** The phone's bar, and what its «Ещё» lists first. */
export const ADMIN_MOBILE_TABS: AdminTabId[] = ['dashboard', 'home-editor', 'analytics', 'settings']
/**
 * Shares no id with the four of the bar, so nothing is offered twice on a phone. The order is its
 * own and not that of the sidebar: `seo` comes before `security` here, though its section is the
 * last one there. Tabs such as `tournaments`, `media` and `files` are in neither list, so a new
 * tab doesn't get into these lists by being added to `ADMIN_TABS`; it has to be named here too.
 */
export const ADMIN_MORE_TABS: AdminTabId[] = [
  'about-editor',
  'blog-editor',
  'testimonials',
  'contact-footer',
  'gallery',
  'seo',
  'security',
  'performance',
  'players',
  'integrations',
  'telegram-config',
  'backup',
]
