/*
 * Draws the front page of the platform from one list of tournaments for everybody and parts that
 * depend on the session. A signed-in person gets role offers, an administrator also the way to the
 * director's panel, and a visitor the button that leads through sign-in to /club-admin.
 */
import { Button } from '@mantine/core'
import { Timer } from 'lucide-react'
import { lazy, Suspense } from 'react'
import { Link } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { PublishedTournaments } from '@/tournament/schedule/PublishedTournaments.tsx'
import classes from './PlatformHome.module.css'

/**
 * Loaded only when a signed-in person is there to see it, so a visitor doesn't fetch this chunk.
 */
const RoleOffers = lazy(() => import('@/club/RoleOffers.tsx'))

/** What the platform is, the way to work for those who run tournaments, and what is on for everybody. */
export default function PlatformHome() {
  const { t } = useTranslation()
  // Without `loading`, a person whose session is still being read would briefly see the button
  // meant for visitors.
  const { user, isAdmin, loading } = useAuth()
  return (
    <PublicPage width="list" head={{ pageSlug: 'home' }} isFront>
      {user && (
        <Suspense>
          <RoleOffers />
        </Suspense>
      )}
      <div className={classes.hero}>
        <h1>{t('start.platformTitle')}</h1>
        <p>{t('start.platformLead')}</p>
        {isAdmin && (
          <Button component={Link} to="/vovivudu" size="lg" leftSection={<Timer size={20} />}>
            {t('start.openDirector')}
          </Button>
        )}
        {!user && !loading && (
          <Button component={Link} to={signInAddress('/club-admin')} size="lg">
            {t('start.createClub')}
          </Button>
        )}
      </div>
      <PublishedTournaments />
    </PublicPage>
  )
}
