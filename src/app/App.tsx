/*
 * Builds the application around its providers and chooses between a club's own site and the
 * platform's pages. Answers that came with the page are put into the query cache while the module
 * loads, before anything is drawn. Around the pages stand small components that draw little or
 * nothing themselves, and heavier parts are loaded lazily behind empty fallbacks, so the pages
 * don't wait for them.
 */
import { MantineProvider } from '@mantine/core'
import { QueryClientProvider } from '@tanstack/react-query'
import { lazy, Suspense, useCallback, useEffect, useState } from 'react'
import { BrowserRouter, useLocation } from 'react-router'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { serviceWorkers } from '@/core/device/service-workers.ts'
import { LoadingScreen } from '@/core/loading/LoadingScreen.tsx'
import { hasVisited } from '@/core/loading/visit.ts'
import { idle, insist } from '@/core/pause.ts'
import { queries } from '@/core/reading/query-client.ts'
import { SERVED_ANSWERS, type ServedAnswers } from '@/core/reading/served-answers.ts'
import { AuthProvider, useAuth } from '@/core/session/session.tsx'
import { AppLayout } from '@/core/shell/AppLayout.tsx'
import { NetworkStatusBanner } from '@/core/shell/notices/NetworkStatusBanner.tsx'
import { SkipLink } from '@/core/shell/SkipLink.tsx'
import { type Site, SiteProvider } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { theme } from '@/ui/theme/theme.ts'
import { LeavingGuard } from './LeavingGuard.tsx'
import { MessageHosts } from './MessageHosts.tsx'
import { NewVersionOffer } from './NewVersionOffer.tsx'
import { NotFoundPage } from './NotFoundPage.tsx'
import { OtherSite } from './OtherSite.tsx'
import { RouteTable } from './RouteTable.tsx'
import { ClubDomainApp } from './site.ts'

/** The first screen is drawn with them at once. The server keeps them a while, so each is asked for anew after that. */
const served: ServedAnswers = JSON.parse(document.getElementById(SERVED_ANSWERS)?.textContent ?? '[]')
// Without `updatedAt` the data would count as fetched just now. Zero makes it older than any
// finite stale time, so a query shows it first and still asks the server. With no such element in
// the page the list is empty and nothing is stored.
for (const [key, data] of served) queries.setQueryData(key, data, { updatedAt: 0 })

/**
 * The import begins when the component is first rendered, and then only after `idle()`. `lazy`
 * keeps the result, so later renders don't load it again.
 */
const OfflineWork = lazy(() => idle().then(() => insist(() => import('./OfflineWork.tsx'))))
/** Copies are of use once there is the worker that opens a page without a server. */
const VisitorReadings = lazy(async () => {
  // Where there are no service workers this goes on at once. Where none ever becomes ready it
  // stays pending, and the empty fallback simply remains.
  await serviceWorkers()?.ready
  return insist(() => import('./VisitorReadings.tsx'))
})
const OnlinePlayNotices = lazy(() =>
  idle().then(() => insist(() => import('@/poker/tournaments/notices/OnlinePlayNotices.tsx'))),
)

const FirstOnlineEntry = lazy(() => idle().then(() => insist(() => import('@/player/FirstOnlineEntry.tsx'))))

export function App({ site }: { site: Site }) {
  // `LeavingGuard` has to stay inside `BrowserRouter`: it uses the router's hooks, and React runs
  // a child's layout effects before its parent's, which puts its `popstate` listener ahead of the
  // router's.
  return (
    // `main.tsx` brings its styles as files.
    <MantineProvider
      theme={theme}
      defaultColorScheme="dark"
      forceColorScheme="dark"
      withCssVariables={false}
      withGlobalClasses={false}
    >
      <QueryClientProvider client={queries}>
        <AuthProvider>
          <SiteProvider value={site}>
            <BrowserRouter>
              <SkipLink />
              <Greeting />
              <MessageHosts />
              <LeavingGuard />
              <NewVersionOffer />
              <NetworkStatusBanner />
              <OfflineWorkOfPerson />
              <OnlinePlayOfPerson />
              {site.isClubSite ? (
                <Suspense fallback={<WaitingState text="Загрузка клуба…" full />}>
                  <ClubDomainApp />
                </Suspense>
              ) : (
                <AppLayout>
                  <RouteTable
                    otherwise={
                      <OtherSite>
                        <NotFoundPage />
                      </OtherSite>
                    }
                  />
                </AppLayout>
              )}
            </BrowserRouter>
          </SiteProvider>
        </AuthProvider>
      </QueryClientProvider>
    </MantineProvider>
  )
}

/** A greeting that never ends must not keep anybody out. */
const LONGEST_GREETING_MS = 3000

function Greeting() {
  const [isGreeting, setIsGreeting] = useState(() => !hasVisited())
  // Kept the same between renders, since a new function would restart the effect and with it the
  // three seconds.
  const endGreeting = useCallback(() => setIsGreeting(false), [])
  useEffect(() => {
    if (!isGreeting) return
    // Whichever comes first ends the greeting. If the loading screen is done after 1200 ms, the
    // state changes and the cleanup drops the timer.
    const limit = setTimeout(endGreeting, LONGEST_GREETING_MS)
    return () => clearTimeout(limit)
  }, [isGreeting, endGreeting])
  return isGreeting && <LoadingScreen onLoadingComplete={endGreeting} />
}

function OfflineWorkOfPerson() {
  const { user } = useAuth()
  // What is still in the page of a person who has signed out is not for the device.
  const [hadPerson, setHadPerson] = useState(() => Boolean(getStoredSession()))
  // Set while rendering, so React renders again before the children see the old value; the
  // condition keeps this from looping. It never goes back to false while the component is mounted.
  if (user && !hadPerson) setHadPerson(true)
  // With a stored session but no `user` yet, nothing is loaded; once the user is there,
  // `OfflineWork` is. After signing out `hadPerson` is still true, so `VisitorReadings` stays
  // away. It is for those who came without a session and haven't signed in.
  return (
    <Suspense fallback={null}>
      {user ? <OfflineWork accountId={user.id} /> : !hadPerson && <VisitorReadings />}
    </Suspense>
  )
}

/** Who plays nothing online only hears when that changes. The hall's display shows nobody's own news. */
function OnlinePlayOfPerson() {
  const { userProfile } = useAuth()
  const { pathname } = useLocation()
  return (
    userProfile &&
    pathname !== '/external-timer' && (
      <Suspense fallback={null}>
        {userProfile.plays_online ? <OnlinePlayNotices /> : <FirstOnlineEntry />}
      </Suspense>
    )
  )
}
