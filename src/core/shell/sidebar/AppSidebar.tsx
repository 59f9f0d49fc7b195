/*
 * Fills the sidebar with the brand on top, groups of links in the middle and the account's actions
 * at the foot. One piece of state, whether it is expanded, is held here and handed to the frame,
 * the brand, the language switch and the toggle, so they change together. Links in the groups pass
 * through `mayOpen`, while the foot goes by the user and by which screens the site has.
 */
import { LogIn, LogOut, User } from 'lucide-react'
import { useState } from 'react'
import { useMayOpen } from '../../session/may-open.ts'
import { accountName } from '../../session/player-record.ts'
import { useAuth } from '../../session/session.tsx'
import { useLeave } from '../../session/use-leave.ts'
import { useSignInAddress } from '../../sign-in/use-sign-in-address.ts'
import { inLatin } from '../../site/in-latin.ts'
import { siteName } from '../../site/platform-name.ts'
import { useSite } from '../../site/site.ts'
import { useTranslation } from '../../texts/texts.ts'
import { LanguageToggle } from '../LanguageToggle.tsx'
import { ADMIN_ITEMS, CONTENT_ITEMS, MAIN_ITEMS, type NavigationItem } from '../navigation.ts'
import { Sidebar, SidebarGroup, SidebarItem, SidebarToggle } from './Sidebar.tsx'
import { SidebarBrand } from './SidebarBrand.tsx'

/** The site's navigation on wide screens; collapsed it keeps the icons. */
export function AppSidebar() {
  // A signed-in user gets the profile, under the account's name where there is one, and the way
  // out; a guest gets the way in. Signing out depends on no screen, so it is there even on a site
  // without a profile.
  const { t } = useTranslation()
  const { mode, hasScreen } = useSite()
  const { user } = useAuth()
  const mayOpen = useMayOpen()
  const leave = useLeave()
  const isPortal = mode === 'aggregator'
  const signIn = useSignInAddress()
  // Kept in memory only: a newly mounted sidebar starts expanded.
  const [isExpanded, setIsExpanded] = useState(true)

  // The headings are spelled out as literal types so that `t` accepts them as text keys; a plain
  // string would lose that check.
  const groups: [heading: 'nav.main' | 'nav.content' | 'nav.admin', items: NavigationItem[]][] = [
    ['nav.main', MAIN_ITEMS[mode]],
    ['nav.content', CONTENT_ITEMS[mode]],
    ['nav.admin', ADMIN_ITEMS],
  ]

  return (
    <Sidebar
      isExpanded={isExpanded}
      top={
        <SidebarBrand
          title={isPortal ? inLatin(siteName()) : siteName()}
          caption={isPortal ? 'Агрегатор покера' : 'Платформа'}
          isExpanded={isExpanded}
        />
      }
      foot={
        <>
          {user && hasScreen('/profile') && (
            <SidebarItem to="/profile" icon={User} label={accountName(user) ?? t('nav.profile')} />
          )}
          {user && <SidebarItem icon={LogOut} label={t('nav.signOut')} onClick={leave} />}
          {!user && hasScreen('/auth') && <SidebarItem to={signIn} icon={LogIn} label={t('nav.signIn')} />}
          <LanguageToggle compact={!isExpanded} />
          <SidebarToggle
            label={t('common.close')}
            isExpanded={isExpanded}
            onToggle={() => setIsExpanded(!isExpanded)}
          />
        </>
      }
    >
      {groups.map(([heading, items]) => {
        // Filtered before the group is drawn, so that a heading never stands over nothing. On the
        // platform the content group is empty from the start and goes the same way.
        const open = items.filter(({ url }) => mayOpen(url))
        if (!open.length) return null
        return (
          <SidebarGroup key={heading} heading={t(heading)}>
            {open.map(({ title, url, icon }) => (
              <SidebarItem key={url} to={url} icon={icon} label={t(title)} />
            ))}
          </SidebarGroup>
        )
      })}
    </Sidebar>
  )
}
