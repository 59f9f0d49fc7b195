import { type ReactNode, Suspense, useEffect } from 'react'
import { Route, Routes, useLocation } from 'react-router'
import { ProtectedRoute } from '@/core/session/ProtectedRoute.tsx'
import { ScreenBoundary } from '@/core/shell/ScreenBoundary.tsx'
import { getOwnAddress } from '@/core/site/own-address.ts'
import { type AppRoute, useSite } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { useScrollPlaces } from './scroll-places.ts'

/** Where a parameter stands in for the host, links lose it: a reload would open another site. */
function useWholeAddress() {
  useEffect(() => {
    // Not the address of the page that is drawn: somebody may have pressed Back meanwhile.
    const address = getOwnAddress(location.href)
    if (address !== location.href) history.replaceState(history.state, '', address)
  })
}

const ScreenOf = ({ Screen, access }: AppRoute) =>
  access ? (
    <ProtectedRoute requireAdmin={access === 'administrator'}>
      <Screen />
    </ProtectedRoute>
  ) : (
    <Screen />
  )

/** The screens of this site, each for those who may open it. */
export function RouteTable({ otherwise }: { otherwise: ReactNode }) {
  const { pathname } = useLocation()
  const route = useSite().findRoute(pathname)
  useScrollPlaces()
  useWholeAddress()
  return (
    <ScreenBoundary screen={pathname} full>
      <Suspense fallback={<WaitingState full />}>
        <Routes>
          {route && <Route path={route.path} element={<ScreenOf {...route} />} />}
          <Route path="*" element={otherwise} />
        </Routes>
      </Suspense>
    </ScreenBoundary>
  )
}
