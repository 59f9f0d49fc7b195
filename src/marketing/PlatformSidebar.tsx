import { Plus, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { Sidebar, SidebarGroup, SidebarItem, SidebarToggle } from '@/core/shell/sidebar/Sidebar.tsx'
import { SidebarBrand } from '@/core/shell/sidebar/SidebarBrand.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { FEATURE_NAV_LINKS, FOUND_CLUB, PLATFORM_NAV_LINKS } from './navigation.ts'

const GROUPS = [
  { heading: 'Навигация', links: PLATFORM_NAV_LINKS },
  { heading: 'Возможности', icon: Sparkles, links: FEATURE_NAV_LINKS },
]

/** The way round the marketing pages on wide screens. */
export function PlatformSidebar() {
  const [isExpanded, setIsExpanded] = useState(true)
  return (
    <Sidebar
      isExpanded={isExpanded}
      top={<SidebarBrand title={platformName()} caption="Платформа" isExpanded={isExpanded} />}
      foot={
        <>
          <SidebarItem to={FOUND_CLUB} icon={Plus} label="Создать клуб" isMain />
          <SidebarToggle
            label="Свернуть"
            isExpanded={isExpanded}
            onToggle={() => setIsExpanded(!isExpanded)}
          />
        </>
      }
    >
      {GROUPS.map(({ links, ...group }) => (
        <SidebarGroup key={group.heading} {...group}>
          {links.map(({ title, url, icon }) => (
            <SidebarItem key={title} to={url} icon={icon} label={title} />
          ))}
        </SidebarGroup>
      ))}
    </Sidebar>
  )
}
