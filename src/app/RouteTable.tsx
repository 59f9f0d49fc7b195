import { type ReactNode, Suspense } from 'react'
import { Route, Routes, useLocation } from 'react-router'
import { ScreenBoundary } from '@/core/ScreenBoundary.tsx'
import { WaitingState } from '@/ui/States.tsx'
import type { Screen } from './site.ts'

/** Each screen is its own chunk, loaded when it is opened. */
export function RouteTable({ screens, otherwise }: { screens: Screen[]; otherwise: ReactNode }) {
  const { pathname } = useLocation()
  return (
    <ScreenBoundary screen={pathname} full>
      <Suspense fallback={<WaitingState full />}>
        <Routes>
          {screens.map(({ path, Screen }) => (
            <Route key={path} path={path} element={<Screen />} />
          ))}
          <Route path="*" element={otherwise} />
        </Routes>
      </Suspense>
    </ScreenBoundary>
  )
}
