import { lazy, Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/core/session/session.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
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
    <PublicPage width="list" head={{ pageSlug: 'home' }} isFront>
      <SectionHeading level={1} title={t('start.portalTitle')} caption={t('start.portalLead')} />
      {user && (
        <Suspense>
          {isPhone && <NextTournament />}
          <OwnPlayerCard />
        </Suspense>
      )}
      <PublishedTournaments />
    </PublicPage>
  )
}
