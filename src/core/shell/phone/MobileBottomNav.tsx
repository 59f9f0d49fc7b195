/*
 * Builds the bar from the mode's main entries and the profile, keeps those the visitor may open,
 * and adds the way in for guests. Scrolling only marks the bar as hidden; it stays in the
 * document.
 */
import { LogIn, User } from 'lucide-react'
import { NavLink } from 'react-router'
import { useMayOpen } from '../../session/may-open.ts'
import { useAuth } from '../../session/session.tsx'
import { useSignInAddress } from '../../sign-in/use-sign-in-address.ts'
import { useSite } from '../../site/site.ts'
import { useTranslation } from '../../texts/texts.ts'
import { MAIN_ITEMS, type NavigationItem } from '../navigation.ts'
import classes from './MobileBottomNav.module.css'
import { useShownWhileScrolling } from './use-shown-while-scrolling.ts'

const PROFILE: NavigationItem = { title: 'nav.profile', url: '/profile', icon: User }

/** The site's navigation on narrow screens, floating above the page. */
export function MobileBottomNav() {
  const { t } = useTranslation()
  const { mode } = useSite()
  const mayOpen = useMayOpen()
  const { isAuthenticated } = useAuth()
  const isShown = useShownWhileScrolling()

  // Made on each render, since its address comes from a hook.
  const signIn: NavigationItem = { title: 'nav.signIn', url: useSignInAddress(), icon: LogIn }

  // The cut comes before the filter, so an entry that may not be opened is not replaced by the
  // fifth: on the portal the map never moves up. The sign-in entry skips the filter, so a guest
  // left with home alone still gets a bar of two.
  const items = [
    ...[...MAIN_ITEMS[mode].slice(0, 4), PROFILE].filter(({ url }) => mayOpen(url)),
    ...(isAuthenticated ? [] : [signIn]),
  ]
  // The way home alone is no choice, and the header has it.
  if (items.length < 2) return null
  return (
    <nav className={classes.bar} data-hidden={!isShown || undefined} aria-label={t('nav.main')}>
      {items.map(({ title, url, icon: Icon }) => (
        <NavLink key={url} to={url}>
          {({ isActive }) => (
            <>
              <Icon size={22} strokeWidth={isActive ? 2.5 : 2} aria-hidden />
              {t(title)}
            </>
          )}
        </NavLink>
      ))}
    </nav>
  )
}
