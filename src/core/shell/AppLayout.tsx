import type { ReactNode } from 'react'
import { useLocation } from 'react-router'
import { useSite } from '../site/site.ts'
import { Shell } from './Shell.tsx'

/** Puts the site's navigation around a screen, unless it brings a frame of its own. */
export function AppLayout({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const { isFullScreen } = useSite()
  return isFullScreen(pathname) ? children : <Shell>{children}</Shell>
}
