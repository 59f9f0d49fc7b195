/*
 * Draws the sidebar of the marketing pages: the brand on top, two groups of links, and at the foot
 * the button for founding a club with the toggle below it. One piece of state, whether the bar is
 * expanded, is kept here and handed to the brand, the bar and the toggle, so they change together.
 */
import { Plus, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { Sidebar, SidebarGroup, SidebarItem, SidebarToggle } from '@/core/shell/sidebar/Sidebar.tsx'
import { SidebarBrand } from '@/core/shell/sidebar/SidebarBrand.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { FEATURE_NAV_LINKS, FOUND_CLUB, PLATFORM_NAV_LINKS } from './navigation.ts'

/** The way round the marketing pages on wide screens. */
export function PlatformSidebar() {
  // Titles in PLATFORM_NAV_LINKS are text keys and go through t; those in FEATURE_NAV_LINKS are
  // shown as they stand.
  const { t } = useTranslation()
  // Lives only as long as the component: a new mount starts expanded.
  const [isExpanded, setIsExpanded] = useState(true)
  return (
    <Sidebar
      isExpanded={isExpanded}
      top={<SidebarBrand title={platformName()} caption="Платформа" isExpanded={isExpanded} />}
      foot={
        <>
          <SidebarItem to={FOUND_CLUB} icon={Plus} label="Создать клуб" isMain />
          <SidebarToggle
            label={t('common.collapse')}
            isExpanded={isExpanded}
            onToggle={() => setIsExpanded(!isExpanded)}
          />
        </>
      }
    >
      <SidebarGroup heading={t('nav.main')}>
        {PLATFORM_NAV_LINKS.map(({ title, url, icon }) => (
          <SidebarItem key={title} to={url} icon={icon} label={t(title)} />
        ))}
      </SidebarGroup>
      <SidebarGroup heading="Возможности" icon={Sparkles}>
        {FEATURE_NAV_LINKS.map(({ title, url, icon }) => (
          <SidebarItem key={title} to={url} icon={icon} label={title} />
        ))}
      </SidebarGroup>
    </Sidebar>
  )
}
