import { Button } from '@mantine/core'
import { EyeOff, SearchX } from 'lucide-react'
import { lazy, Suspense, useEffect } from 'react'
import { Link, useParams } from 'react-router'
import { type ClubRecord, useClubRecord } from '@/club/club.ts'
import { ClubPlayerApp } from '@/club-app/ClubPlayerApp.tsx'
import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { useClubMembership } from '@/club-app/use-club-membership.ts'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useSite } from '@/core/site/site.ts'
import { AccentTheme } from '@/ui/AccentTheme.tsx'
import { EmptyState, FailedState, WaitingState } from '@/ui/States.tsx'
import { Unread } from '@/ui/Unread.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import { ClubAppHeader } from './ClubAppHeader.tsx'
import { ClubAuthScreen } from './ClubAuthScreen.tsx'
import { ClubHead } from './ClubHead.tsx'
import { ClubConsentGate } from './consent/ClubConsentGate.tsx'
import { LAST_CLUB } from './last-club.ts'
import { PwaInstallBanner } from './PwaInstallBanner.tsx'
import { useClubSeo } from './seo/queries.ts'
import { useDynamicManifest } from './use-dynamic-manifest.ts'

const ClubDesktopView = lazy(() =>
  import('./ClubDesktopView.tsx').then((module) => ({ default: module.ClubDesktopView })),
)

interface ClubMobileSiteProps {
  /** On a club's own host every address is the club's. */
  overrideClubId?: string
}

/** A club's site: for strangers its door, for its players the club itself. */
export default function ClubMobileSite({ overrideClubId }: ClubMobileSiteProps) {
  const { clubId: named = '' } = useParams()
  const clubId = overrideClubId ?? named
  const { mode } = useSite()
  const { user, loading } = useAuth()
  const query = useClubRecord(clubId)
  const club = query.data

  useEffect(() => {
    if (club) localStorage.setItem(LAST_CLUB, club.id)
    else if (club === null && localStorage.getItem(LAST_CLUB) === clubId) localStorage.removeItem(LAST_CLUB)
  }, [club, clubId])

  if (club === undefined) {
    return query.isError ? (
      <FailedState
        title="Клуб не открылся"
        text="Сервер не отвечает. Попробуйте обновить страницу."
        onRetry={query.refetch}
        full
      />
    ) : (
      <Unread query={query} waiting={<WaitingState text="Загрузка клуба..." full />} full />
    )
  }
  if (club === null) {
    return (
      <EmptyState icon={SearchX} title="Клуб не найден" text="Проверьте ссылку и попробуйте снова" full>
        <Button component={Link} to="/" variant="default">
          На главную
        </Button>
      </EmptyState>
    )
  }
  if (mode === 'aggregator' && !club.is_public) {
    return (
      <EmptyState
        icon={EyeOff}
        title="Клуб не опубликован"
        text="Этот клуб пока не доступен в каталоге Кортаро. Возможно, владелец ещё не подключил публикацию."
        full
      >
        <Button component={Link} to="/" variant="default">
          Вернуться в каталог
        </Button>
      </EmptyState>
    )
  }
  return (
    <AccentTheme color={club.primary_color}>
      <ClubHead club={club} />
      {!user && (loading ? <WaitingState text={club.name} full /> : <ClubAuthScreen club={club} />)}
      {user && (
        <ClubConsentGate club={club}>
          <ClubOfPlayer club={club} startUrl={overrideClubId ? '/' : `/club/${club.id}`} />
        </ClubConsentGate>
      )}
    </AccentTheme>
  )
}

/** The same tabs, whichever frame has room: widening the window keeps the open one. */
function ClubOfPlayer({ club, startUrl }: { club: ClubRecord; startUrl: string }) {
  const openTab = useTabInAddress(CLUB_APP_TABS)
  const isWide = useScreen('desktop')
  const { isStaff } = useClubMembership(club.id)
  const { data: seo, isPending } = useClubSeo(club.id)
  const { showsBanner } = useDynamicManifest(
    {
      clubId: club.id,
      clubName: club.name,
      primaryColor: club.primary_color || '#141414',
      logoUrl: club.logo_url,
      startUrl,
    },
    isPending ? undefined : (seo?.meta_title ?? null),
  )
  return (
    <>
      {isWide ? (
        <Suspense fallback={<WaitingState full />}>
          <ClubDesktopView club={club} isStaff={isStaff} openTab={openTab} />
        </Suspense>
      ) : (
        <ClubPlayerApp
          club={club}
          openTab={openTab}
          header={<ClubAppHeader club={club} isStaff={isStaff} />}
        />
      )}
      <PwaInstallBanner clubName={club.name} bannerEnabled={showsBanner} />
    </>
  )
}
