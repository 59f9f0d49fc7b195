import { lazy, Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { SeoHead } from '@/core/seo/SeoHead.tsx'
import { useAuth } from '@/core/session/session.tsx'
import classes from '@/core/shell/Home.module.css'
import { MobileHeader } from '@/core/shell/MobileHeader.tsx'
import { SiteFooter } from '@/core/shell/SiteFooter.tsx'
import { SiteTools } from '@/core/shell/SiteTools.tsx'
import { PublishedTournaments } from '@/tournament/schedule/PublishedTournaments.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { useScreen } from '@/ui/use-screen.ts'

const OwnPlayerCard = lazy(() => import('@/profile/OwnPlayerCard.tsx'))
const NextTournament = lazy(() => import('@/profile/next-tournament/NextTournament.tsx'))

/** The city's tournaments, for players who look for a game. */
export default function PortalHome() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const isPhone = useScreen('phone')
  return (
    <>
      <SeoHead pageSlug="home" />
      <MobileHeader />
      <div className={classes.page}>
        <main>
          <div className={classes.heading}>
            <SectionHeading level={1} title={t('start.portalTitle')} caption={t('start.portalLead')} />
            <div className={classes.narrow}>
              <SiteTools hidesSignIn />
            </div>
          </div>
          {user && (
            <Suspense>
              {isPhone && <NextTournament />}
              <div className={classes.own}>
                <OwnPlayerCard />
              </div>
            </Suspense>
          )}
          <PublishedTournaments />
        </main>
        <SiteFooter />
      </div>
    </>
  )
}
