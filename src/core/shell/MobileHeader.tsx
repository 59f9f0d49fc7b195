/*
 * Builds the phone header from the site's mode, the visitor's rights and a count of tournaments
 * under way. The count comes through the query cache, while the links are filtered anew at each
 * render.
 */
import { ActionIcon } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { BrandMark } from '@/ui/BrandMark.tsx'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import { backendClient } from '../backend/backend-client.ts'
import { useMayOpen } from '../session/may-open.ts'
import { useAuth } from '../session/session.tsx'
import { useSite } from '../site/site.ts'
import classes from './MobileHeader.module.css'
import { ADMIN_ITEMS, CLUB_ADMIN } from './navigation.ts'

/**
 * A paused tournament counts as live. With `head: true` the backend sends the number without any
 * rows; an error is thrown so that the query counts as failed rather than as zero.
 */
async function countLive() {
  const { count, error } = await backendClient
    .from('tournaments')
    .select('id', { count: 'exact', head: true })
    .in('status', ['running', 'paused'])
  if (error) throw error
  return count ?? 0
}

/** The top of a page on narrow screens. It takes its own room and stays in view. */
export function MobileHeader() {
  const { t } = useTranslation()
  const { mode, HeaderBell } = useSite()
  const { isAuthenticated } = useAuth()
  const mayOpen = useMayOpen()
  const isHidden = useScreen('desktop')
  // While loading, or after a failure with nothing read before, the count is 0 and the badge stays
  // away.
  const { data: liveCount = 0 } = useQuery({ queryKey: ['live-count'], queryFn: countLive })
  const isPortal = mode === 'aggregator'
  // mayOpen also accepts screens that are open to everybody, so being signed in is asked for
  // separately: a guest without a session gets no links here.
  const links = [...ADMIN_ITEMS, CLUB_ADMIN].filter(({ url }) => isAuthenticated && mayOpen(url))

  // On wide screens the bell isn't even mounted. Its own Suspense keeps the rest of the header in
  // view while it loads.
  return (
    <header className={classes.header}>
      <Link to="/" className={classes.brand}>
        <BrandMark />
        <span>
          <strong>{isPortal ? 'Кортаро' : t('home.title')}</strong>
          <small>
            <LiveDot /> {isPortal ? 'Агрегатор покера' : t('nav.pokerClub')}
          </small>
        </span>
      </Link>
      {liveCount > 0 && (
        <span className={classes.live}>
          <i aria-hidden /> {liveCount} live
        </span>
      )}
      <nav className={classes.links}>
        {links.map(({ title, url, icon: Icon }) => (
          <ActionIcon key={url} component={Link} to={url} aria-label={t(title)}>
            <Icon size={20} aria-hidden />
          </ActionIcon>
        ))}
        {isAuthenticated && !isHidden && (
          <Suspense fallback={null}>
            <HeaderBell />
          </Suspense>
        )}
      </nav>
    </header>
  )
}
