import { type ReactNode, Suspense } from 'react'
import { Route, Routes, useLocation } from 'react-router'
import { ProtectedRoute } from '@/core/session/ProtectedRoute.tsx'
import { ScreenBoundary } from '@/core/shell/ScreenBoundary.tsx'
import { useSite } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/States.tsx'

/** The screens of this site, each for those who may open it. */
export function RouteTable({ otherwise }: { otherwise: ReactNode }) {
  const { pathname } = useLocation()
  const { routes } = useSite()
  return (
    <ScreenBoundary screen={pathname} full>
      <Suspense fallback={<WaitingState full />}>
        <Routes>
          {routes.map(({ path, Screen, access }) => (
            <Route
              key={path}
              path={path}
              element={
                access ? (
                  <ProtectedRoute requireAdmin={access === 'administrator'}>
                    <Screen />
                  </ProtectedRoute>
                ) : (
                  <Screen />
                )
              }
            />
          ))}
          <Route path="*" element={otherwise} />
        </Routes>
      </Suspense>
    </ScreenBoundary>
  )
}
