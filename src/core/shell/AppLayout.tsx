import { lazy, type ReactNode, Suspense } from 'react'
import { useLocation } from 'react-router'
import { WaitingState } from '@/ui/States.tsx'
import { useSite } from '../site/site.ts'

const Shell = lazy(() => import('./Shell.tsx'))

/** Puts the site's navigation around a screen, unless it brings a frame of its own. */
export function AppLayout({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const { isFullScreen } = useSite()
  if (isFullScreen(pathname)) return children
  return (
    <Suspense fallback={<WaitingState full />}>
      <Shell>{children}</Shell>
    </Suspense>
  )
}
