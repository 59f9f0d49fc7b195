/*
 * Decides what a visitor to a club's address sees. The club's record is settled first: unanswered,
 * not found, or hidden on the portal each end in a screen of their own. Then the session chooses
 * between the sign-in screen and the club's app, both under the club's accent. Along the way the
 * last club shown is remembered in local storage.
 */
import { Button } from '@mantine/core'
import { SearchX } from 'lucide-react'
import { Suspense, useEffect } from 'react'
import { Link, useParams } from 'react-router'
import { useClubRecord } from '@/club/club.ts'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { useAuth } from '@/core/session/session.tsx'
import { CookieNotice } from '@/core/shell/notices/CookieNotice.tsx'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import { useSite } from '@/core/site/site.ts'
import { IsInRussian } from '@/core/texts/texts.ts'
import { EmptyState, FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { ClubAuthScreen } from './ClubAuthScreen.tsx'
import { ClubHead } from './ClubHead.tsx'
import { LAST_CLUB } from './last-club.ts'

const ClubOfPlayer = lazyScreen(() => import('./ClubOfPlayer.tsx'))
const HiddenClub = lazyScreen(() => import('./HiddenClub.tsx'))

/**
 * Starts fetching the players' app early when a session is stored, since it will probably be
 * needed. A visitor without one gets undefined and is spared the download.
 */
export const prepare = () => (getStoredSession() ? ClubOfPlayer.fetch() : undefined)

interface ClubMobileSiteProps {
  /** On a club's own host every address is the club's. */
  overrideClubId?: string
}

/** A club's site: the sign-in for visitors, the club's app for its players. */
export default function ClubMobileSite({ overrideClubId }: ClubMobileSiteProps) {
  const { clubId: named = '' } = useParams()
  const clubId = overrideClubId ?? named
  const { mode } = useSite()
  const { user, loading } = useAuth()
  const query = useClubRecord(clubId)
  const club = query.data
  // The portal leaves out hidden clubs, which open at addresses of their own.
  const isHiddenHere = mode === 'aggregator' && !overrideClubId && club?.is_public === false
  // Carries more than yes or no: undefined while the record is unread, null for a club not found,
  // false for one hidden here, otherwise true. The effect below relies on the difference.
  const isShown = club && !isHiddenHere

  // Nothing is touched while the answer is unknown, so loading or a failed request doesn't forget
  // the club. Once it is known not to be shown, the memory is cleared only if it names this very
  // club; another remembered club is left alone.
  useEffect(() => {
    if (isShown) localStorage.setItem(LAST_CLUB, clubId)
    else if (isShown !== undefined && localStorage.getItem(LAST_CLUB) === clubId)
      localStorage.removeItem(LAST_CLUB)
  }, [isShown, clubId])

  // Undefined means no answer yet, null below means that there is no such club, so the two must
  // not be merged into one falsy test.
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
  if (isHiddenHere)
    return (
      <Suspense fallback={<WaitingState full />}>
        <HiddenClub club={club} />
      </Suspense>
    )
  // A hidden club shows itself to its own people, and no guest is one of them.
  const isLetIn = user && (club.is_public || !user.is_anonymous)
  // While the session is still being read, someone not yet let in sees waiting instead of the
  // sign-in, so a returning player isn't shown the door for a moment.
  return (
    <IsInRussian value={true}>
      <AccentTheme color={club.primary_color}>
        <ClubHead club={club} />
        {!isLetIn && (loading ? <WaitingState text={club.name} full /> : <ClubAuthScreen club={club} />)}
        {!isLetIn && <CookieNotice />}
        {isLetIn && (
          <Suspense fallback={<WaitingState text={club.name} full />}>
            <ClubOfPlayer club={club} />
          </Suspense>
        )}
      </AccentTheme>
    </IsInRussian>
  )
}
