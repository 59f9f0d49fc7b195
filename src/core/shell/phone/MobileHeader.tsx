/*
 * Heads a page with the brand, a count of running tournaments and a row of tools. Whether the page
 * brings its own layout decides most of it: such a page keeps the header on wide screens and
 * offers sign-in here, but shows no live marks. `Tools` turns on the session, and `HeaderLink`
 * draws one entry as an icon or with its name.
 */
import { ActionIcon, Button } from '@mantine/core'
import { Link, useLocation } from 'react-router'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { backendClient } from '../../backend/backend-client.ts'
import { useLiveQuery } from '../../reading/use-live-query.ts'
import { useMayOpen } from '../../session/may-open.ts'
import { useAuth } from '../../session/session.tsx'
import { useSignInAddress } from '../../sign-in/use-sign-in-address.ts'
import { useSite } from '../../site/site.ts'
import { useTranslation } from '../../texts/texts.ts'
import { unwrap } from '../../writing/write.ts'
import { LanguageToggle } from '../LanguageToggle.tsx'
import { ADMIN_ITEMS, CLUB_ADMIN, type NavigationItem } from '../navigation.ts'
import { SiteBrand } from '../SiteBrand.tsx'
import classes from './MobileHeader.module.css'

/** The top of a page wherever no sidebar stands beside it: on phones, and on pages with a frame of their own. */
export function MobileHeader({ hidesBrand }: { hidesBrand?: boolean }) {
  const { isFullScreen } = useSite()
  const isAlone = isFullScreen(useLocation().pathname)
  const isWide = useScreen('desktop')
  // Must stay below the hooks, which React needs in the same order on every render.
  if (isWide && !isAlone) return null
  return (
    <header className={classes.header}>
      {!hidesBrand && <SiteBrand isLive={!isAlone} />}
      {!isAlone && <LiveCount />}
      <Tools isWide={isWide} hasSignIn={isAlone} />
    </header>
  )
}

/** As many as the site lists. */
async function countLive(isPortal: boolean) {
  // The portal and a single site list tournaments by different columns, so the mode picks the
  // flag. A paused tournament still counts as live.
  const live = backendClient
    .from('tournaments')
    .select('id')
    .eq('is_current', true)
    .in('status', ['running', 'active', 'paused'])
    .is(isPortal ? 'is_on_portal' : 'is_listed', true)
  // Only ids are fetched, and the rows are counted here.
  return (await unwrap(live)).length
}

/**
 * Starts from zero, so nothing is drawn while the first answer is on its way or when no tournament
 * is live.
 */
function LiveCount() {
  const { mode } = useSite()
  const { data: count = 0 } = useLiveQuery({
    queryKey: ['live-count'],
    queryFn: () => countLive(mode === 'aggregator'),
    follows: 'tournaments:published',
  })
  if (!count) return null
  return (
    <span className={classes.live}>
      <LiveDot /> {count} live
    </span>
  )
}

/** `hasSignIn`: the phone's bar, which offers the way in elsewhere, is missing here. */
function Tools({ isWide, hasSignIn }: { isWide: boolean; hasSignIn: boolean }) {
  const { t } = useTranslation()
  const { OwnTools } = useSite()
  const { isAuthenticated, loading } = useAuth()
  const signIn = useSignInAddress()
  const mayOpen = useMayOpen()
  // Neither set of tools is shown until the session is known, so that a guest's buttons don't
  // flash before a signed-in user.
  if (loading) return null
  if (!isAuthenticated)
    return (
      <nav className={classes.tools}>
        <LanguageToggle />
        {hasSignIn && (
          <Button component={Link} to={signIn} variant="default">
            {t('nav.signIn')}
          </Button>
        )}
      </nav>
    )
  // Signed-in users get the entries they may open, then the site's own tools. The language switch
  // above is for guests only.
  return (
    <nav className={classes.tools}>
      {[...ADMIN_ITEMS, CLUB_ADMIN]
        .filter(({ url }) => mayOpen(url))
        .map((item) => (
          <HeaderLink key={item.url} item={item} hasName={isWide} />
        ))}
      <OwnTools />
    </nav>
  )
}

/**
 * Without a visible name the icon is hidden from screen readers, so the label must carry the
 * title.
 */
function HeaderLink({ item, hasName }: { item: NavigationItem; hasName: boolean }) {
  const { t } = useTranslation()
  const { title, url, icon: Icon } = item
  if (!hasName)
    return (
      <ActionIcon component={Link} to={url} aria-label={t(title)}>
        <Icon size={20} aria-hidden />
      </ActionIcon>
    )
  return (
    <Button component={Link} to={url} variant="subtle" color="gray" leftSection={<Icon size={18} />}>
      {t(title)}
    </Button>
  )
}
