import { lazy, type ReactNode, Suspense } from 'react'
import { useLocation } from 'react-router'
import { WaitingState } from '@/ui/States.tsx'
import { useSite } from '../site.ts'
import { isFullScreen } from './full-screen.ts'

const Shell = lazy(() => import('./Shell.tsx'))

/** Puts the site's navigation around a screen, unless it brings its own layout. */
export function AppLayout({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const { mode } = useSite()
  if (isFullScreen(pathname, mode)) return children
  return (
    <Suspense fallback={<WaitingState full />}>
      <Shell>{children}</Shell>
    </Suspense>
  )
}
