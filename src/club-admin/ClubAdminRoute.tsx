/*
 * Decides what a visitor of the club panel gets to see. The provider looks up the club, and the
 * gate below it goes through the outcomes in a fixed order: waiting, not signed in, failed, a club
 * to open, and last the way to found one. Each early return relies on those before it, so moving
 * one changes what the later ones may assume. `prepare` can start the same requests before
 * anything is drawn.
 */
import { Button } from '@mantine/core'
import { ArrowLeft, ShieldCheck } from 'lucide-react'
import { lazy, Suspense, useEffect, useRef, useState } from 'react'
import { Link } from 'react-router'
import RoleOffers, { UnconfirmedAddress } from '@/club/RoleOffers.tsx'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { createLogger } from '@/core/logger.ts'
import { fetchTab } from '@/core/panel/tabs.ts'
import { useAuth } from '@/core/session/session.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { EmptyState, FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { ClubAdminDashboard } from './ClubAdminDashboard.tsx'
import classes from './ClubAdminRoute.module.css'
import { askForUserClub, ClubProvider, useClub } from './club-context.tsx'
import { MemberScreen } from './MemberScreen.tsx'
import { CLUB_ADMIN_TABS } from './tabs.ts'
import { prepareTournament } from './tournaments/open-tournament.ts'

/** Only for those who have no club to run. */
const ClubOnboardingLanding = lazy(() => import('./onboarding/ClubOnboardingLanding.tsx'))
/**
 * Loaded apart from the landing, so the form alone doesn't wait for it here.
 */
const CreateClubForm = lazy(() => import('./onboarding/CreateClubForm.tsx'))

const log = createLogger('ClubAdmin')

/** A backend that doesn't answer must not keep anybody before a spinner. */
const LOADING_LIMIT_MS = 10_000

/**
 * Without a stored session there is nothing to fetch ahead, as the gate will only ask for a
 * sign-in. The club lookup is started but not part of the returned promise, which covers the tab's
 * code and the tournament.
 */
export function prepare() {
  const session = getStoredSession()
  if (!session) return
  askForUserClub(session.user.id)
  return Promise.all([fetchTab(CLUB_ADMIN_TABS), prepareTournament()])
}

export default function ClubAdminRoute() {
  return (
    <ClubProvider>
      <ClubAdminGate />
    </ClubProvider>
  )
}

/** The panel for those who run a club; for everybody else, the way to one. */
function ClubAdminGate() {
  const { club, isOwner, isVovivudu, loading: isLoading, isPaused, error, retry } = useClub()
  const { user } = useAuth()
  const [loadingTimedOut, setLoadingTimedOut] = useState(false)
  const founding = useInAddress('found')
  const signIn = useSignInAddress()

  // Each spell of loading gets a limit of its own. An answer after 4 s reruns the effect: the
  // cleanup cancels the timer and the flag goes back to false.
  useEffect(() => {
    if (!isLoading) return setLoadingTimedOut(false)
    const timer = setTimeout(() => {
      log.warn('Loading timeout reached, proceeding anyway')
      setLoadingTimedOut(true)
    }, LOADING_LIMIT_MS)
    return () => clearTimeout(timer)
  }, [isLoading])

  // Remembers the club of the previous run, to tell a club that was lost from one that never was.
  // Signing out, a lookup under way and a failed one also leave no club, hence the other
  // conditions. The ref is written after the comparison, so one loss is announced once.
  const hadClub = useRef(club)
  useEffect(() => {
    const { current: last } = hadClub
    if (user && last && !club && !isLoading && !error)
      toast.info(`Клуб «${last.name}» больше не открывается`, 'Его удалили, или у вас там больше нет роли')
    hadClub.current = club
  }, [club, error, isLoading, user])

  // While the request is paused the waiting goes on beyond the limit. Otherwise after 10 s the
  // code falls through with `isLoading` still true, and whoever is signed in gets the failure with
  // its retry button.
  if (isLoading && (isPaused || !loadingTimedOut))
    return (
      <Unread
        query={{ isError: false, isPaused, refetch: retry }}
        waiting={<WaitingState text="Загрузка панели клуба…" full />}
        full
      />
    )
  if (!user)
    return (
      <PublicPage width="list">
        <EmptyState
          level={1}
          icon={ShieldCheck}
          title="Панель управления клубом"
          text="Войдите в аккаунт, чтобы получить доступ к панели управления вашим клубом."
        >
          <Button size="lg" component={Link} to={signIn}>
            Войти в аккаунт
          </Button>
        </EmptyState>
      </PublicPage>
    )
  // Whoever has a club must not be led to found another one because the lookup failed.
  if (error || isLoading) return <FailedState title="Не удалось найти ваш клуб" onRetry={retry} full />
  // An owner with `found` in the address still gets the panel of his club, not the form.
  const isFounding = Boolean(founding.value) && !isOwner
  // The key remounts the dashboard for another club, so no component state is carried over from
  // the last one.
  if (club && !isFounding)
    return isVovivudu ? (
      <ClubAdminDashboard key={club.id} />
    ) : (
      <MemberScreen club={club} onCreate={() => founding.open('club')} />
    )
  // Who comes to found his first club has read already what it brings.
  const isFormAlone = isFounding && !club
  // Three cases arrive here. Founding with a club already: the landing under a bar that leads
  // back. Founding without one: the form alone, on a narrower page. Neither club nor founding:
  // role offers above the landing.
  return (
    <PublicPage width={isFormAlone ? 'player' : 'public'}>
      {club ? (
        <div className={classes.bar}>
          <Button
            variant="subtle"
            color="gray"
            leftSection={<ArrowLeft size={18} />}
            onClick={founding.close}
          >
            Назад
          </Button>
        </div>
      ) : (
        <RoleOffers />
      )}
      <Suspense fallback={<WaitingState />}>
        {isFormAlone ? (
          <CreateClubForm level={1} />
        ) : (
          <ClubOnboardingLanding>
            <UnconfirmedAddress />
          </ClubOnboardingLanding>
        )}
      </Suspense>
    </PublicPage>
  )
}
