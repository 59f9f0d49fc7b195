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
import { withScreens } from '@/core/site/site.ts'

/** What every section gets. */
export interface ContentSectionProps {
  club: Tables<'clans'>
  store: ReturnType<typeof useClubContentEditor>
}

interface ContentSection {
  id: string
  label: string
  /** What a list of texts is for. */
  description?: string
  icon: LucideIcon
  Screen: ComponentType<ContentSectionProps>
}

type Planned = Omit<ContentSection, 'Screen'> & Partial<Pick<ContentSection, 'Screen'>>

export const CONTENT_TAB_SECTIONS: ContentSection[] = withScreens<Planned>([
  { id: 'logo', label: 'Логотип', icon: ImageIcon },
  { id: 'pwa', label: 'PWA', icon: Smartphone },
  { id: 'desktop', label: 'Десктоп', icon: Monitor },
  { id: 'gallery', label: 'Галерея', icon: Images },
  { id: 'news', label: 'Новости', icon: Newspaper },
  { id: 'contacts', label: 'Контакты', icon: Phone, Screen: lazy(() => import('./ContactsSection.tsx')) },
  { id: 'amenities', label: 'Удобства', icon: Sparkles },
  { id: 'rules', label: 'Правила', description: 'Правила клуба для страницы "О клубе"', icon: ScrollText },
  { id: 'qa', label: 'Q&A', description: 'Вопросы и ответы', icon: CircleHelp },
  { id: 'mission', label: 'Миссия', description: 'Миссия и описание клуба', icon: Target },
  { id: 'values', label: 'Ценности', description: 'Ценности клуба', icon: Gem },
  { id: 'features', label: 'Преимущества', description: 'Преимущества членства в клубе', icon: Star },
])
