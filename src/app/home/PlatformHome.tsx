import { Button } from '@mantine/core'
import { Timer } from 'lucide-react'
import { lazy, Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { SeoHead } from '@/core/seo/SeoHead.tsx'
import { useAuth } from '@/core/session/session.tsx'
import classes from '@/core/shell/Home.module.css'
import { SiteFooter } from '@/core/shell/SiteFooter.tsx'
import { SiteTools } from '@/core/shell/SiteTools.tsx'
import { PublishedTournaments } from '@/tournament/schedule/PublishedTournaments.tsx'
import { BrandMark } from '@/ui/BrandMark.tsx'

const RoleOffers = lazy(() => import('@/club-admin/staff/RoleOffers.tsx'))

/** What the platform is, the way to work for those who run tournaments, and what is on for everybody. */
export default function PlatformHome() {
  const { t } = useTranslation()
  const { user, isAdmin } = useAuth()
  return (
    <div className={classes.page}>
      <SeoHead pageSlug="home" />
      <header className={classes.top}>
        <BrandMark size={40} />
        <span className={classes.brand}>TAVRELLO</span>
        <SiteTools />
      </header>
      <main>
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
        </div>
        <PublishedTournaments />
      </main>
      <SiteFooter />
    </div>
  )
}
