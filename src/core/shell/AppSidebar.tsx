/*
 * Draws the navigation column from the site's mode, the signed-in account and the screens that
 * this site has. The mode picks the brand texts and the item lists, the account decides on the
 * admin group and the footer, and a link without a screen here is left out. Every link goes
 * through SidebarLink, which marks the current page. Whether the column is collapsed is state of
 * this component alone, handed to the stylesheet and the language button.
 */
import { UnstyledButton } from '@mantine/core'
import { ChevronLeft, LogIn, LogOut, type LucideIcon, User } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useLocation, useNavigate } from 'react-router'
import { BrandMark } from '@/ui/BrandMark.tsx'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { accountName } from '../player-record.ts'
import { useAuth } from '../session.tsx'
import { useSite } from '../site.ts'
import classes from './AppSidebar.module.css'
import { LanguageToggle } from './LanguageToggle.tsx'
import { ADMIN_ITEMS, CONTENT_ITEMS, isActive, MAIN_ITEMS, type NavigationItem } from './navigation.ts'

/**
 * Looked up by the site's mode, so each mode needs an entry here.
 */
const BRANDS = {
  aggregator: { title: 'Kortaro', caption: 'Агрегатор покера' },
  platform: { title: 'Tavrello', caption: 'Платформа' },
}

/** The site's navigation on wide screens; collapsed it keeps the icons. */
export function AppSidebar() {
  const { t } = useTranslation()
  const { mode, hasScreen } = useSite()
  const { user, isAdmin, signOut } = useAuth()
  const navigate = useNavigate()
  // Kept in memory only: a newly mounted sidebar starts expanded.
  const [isExpanded, setIsExpanded] = useState(true)

  // An empty list stands for a group that isn't offered. An administrator on an aggregator site
  // gets [] for 'nav.admin', and the loop below then drops its heading too.
  const groups: [heading: 'nav.main' | 'nav.content' | 'nav.admin', items: NavigationItem[]][] = [
    ['nav.main', MAIN_ITEMS[mode]],
    ['nav.content', CONTENT_ITEMS[mode]],
    ['nav.admin', mode === 'platform' && isAdmin ? ADMIN_ITEMS : []],
  ]
  const leave = async () => {
    await signOut()
    navigate('/')
  }

  // `|| undefined` takes the data-collapsed attribute away when expanded; a plain false would be
  // written out as "false" and still match a selector for its presence. In the footer an account
  // without any name falls back to the word for the profile.
  return (
    <aside className={classes.sidebar} data-collapsed={!isExpanded || undefined}>
      <Link to="/" className={classes.brand} aria-label={BRANDS[mode].title}>
        <BrandMark />
        <span className={classes.label}>
          <strong>{BRANDS[mode].title}</strong>
          <small>
            <LiveDot /> {BRANDS[mode].caption}
          </small>
        </span>
      </Link>

      <div className={classes.groups}>
        {groups.map(([heading, items]) => {
          // Asks only whether the screen exists, not who may open it; the admin group was already
          // settled above.
          const open = items.filter((item) => hasScreen(item.url))
          if (!open.length) return null
          return (
            <nav key={heading} aria-label={t(heading)}>
              <p className={classes.heading} aria-hidden>
                {t(heading)}
              </p>
              {open.map(({ title, url, icon }) => (
                <SidebarLink key={url} to={url} icon={icon} label={t(title)} />
              ))}
            </nav>
          )
        })}
      </div>

      <footer className={classes.footer}>
        {user && hasScreen('/profile') && (
          <SidebarLink to="/profile" icon={User} label={accountName(user) ?? t('nav.profile')} />
        )}
        {user && (
          <UnstyledButton className={classes.item} title={t('nav.signOut')} onClick={leave}>
            <LogOut size={20} aria-hidden />
            <span className={classes.label}>{t('nav.signOut')}</span>
          </UnstyledButton>
        )}
        {!user && hasScreen('/auth') && <SidebarLink to="/auth" icon={LogIn} label={t('nav.signIn')} />}
        <LanguageToggle compact={!isExpanded} />
        <UnstyledButton
          className={classes.item}
          aria-label={isExpanded ? 'Свернуть меню' : 'Развернуть меню'}
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          <ChevronLeft size={20} className={classes.chevron} aria-hidden />
          <span className={classes.label}>{t('common.close')}</span>
        </UnstyledButton>
      </footer>
    </aside>
  )
}

/**
 * The label is also the link's title, so a pointer can still bring it up beside a bare icon.
 */
function SidebarLink({ to, icon: Icon, label }: { to: string; icon: LucideIcon; label: string }) {
  const { pathname } = useLocation()
  const isCurrent = isActive(to, pathname)
  return (
    <Link to={to} className={classes.item} title={label} aria-current={isCurrent ? 'page' : undefined}>
      <Icon size={20} aria-hidden />
      <span className={classes.label}>{label}</span>
    </Link>
  )
}
