/*
 * Describes the sections of a club's content: what each is called, its icon and the screen that
 * edits it. A screen is rendered with the club, the content store and its own section entry, which
 * lets one screen serve several entries. Screens are loaded lazily, so they have to be rendered
 * within a Suspense boundary.
 */
import {
  CircleHelp,
  Gem,
  ImageIcon,
  Images,
  type LucideIcon,
  Monitor,
  Newspaper,
  Phone,
  ScrollText,
  Smartphone,
  Sparkles,
  Star,
  Target,
} from 'lucide-react'
import { type ComponentType, lazy } from 'react'
import type { useClubContentEditor } from '@/club/content.ts'
import type { Tables } from '@/core/backend/database.types.ts'

/** What every section gets. */
export interface ContentSectionProps {
  club: Tables<'clans'>
  store: ReturnType<typeof useClubContentEditor>
  /**
   * The entry that is open. A screen shared by several sections can tell from this which one it
   * has to show.
   */
  section: ContentSection
}

interface ContentSection {
  /** For a list of texts, this is also their stored type. */
  id: string
  label: string
  /** What a list of texts is for. */
  description?: string
  icon: LucideIcon
  Screen: ComponentType<ContentSectionProps>
}

/**
 * One component shared by the rules, questions, mission, values and features. React sees the same
 * type when one of them replaces another in the same place, so local state would carry over unless
 * their keys differ.
 */
const TextList = lazy(() => import('./ClubContentItemsEditor.tsx'))

/**
 * The `lazy` calls belong at module level: made during rendering, they would yield a new component
 * each time and the screen would lose its state.
 */
export const CONTENT_TAB_SECTIONS: ContentSection[] = [
  { id: 'logo', label: 'Логотип', icon: ImageIcon, Screen: lazy(() => import('./LogoSection.tsx')) },
  { id: 'pwa', label: 'PWA', icon: Smartphone, Screen: lazy(() => import('./PwaSection.tsx')) },
  {
    id: 'desktop',
    label: 'Десктоп',
    icon: Monitor,
    Screen: lazy(() => import('../look/ClubDesktopSettings.tsx')),
  },
  { id: 'gallery', label: 'Галерея', icon: Images, Screen: lazy(() => import('./GallerySection.tsx')) },
  { id: 'news', label: 'Новости', icon: Newspaper, Screen: lazy(() => import('./NewsSection.tsx')) },
  { id: 'contacts', label: 'Контакты', icon: Phone, Screen: lazy(() => import('./ContactsSection.tsx')) },
  {
    id: 'amenities',
    label: 'Удобства',
    icon: Sparkles,
    Screen: lazy(() => import('./AmenitiesSection.tsx')),
  },
  {
    id: 'rules',
    label: 'Правила',
    description: 'Правила клуба для страницы "О клубе"',
    icon: ScrollText,
    Screen: TextList,
  },
  { id: 'qa', label: 'Q&A', description: 'Вопросы и ответы', icon: CircleHelp, Screen: TextList },
  { id: 'mission', label: 'Миссия', description: 'Миссия и описание клуба', icon: Target, Screen: TextList },
  { id: 'values', label: 'Ценности', description: 'Ценности клуба', icon: Gem, Screen: TextList },
  {
    id: 'features',
    label: 'Преимущества',
    description: 'Преимущества членства в клубе',
    icon: Star,
    Screen: TextList,
  },
]
