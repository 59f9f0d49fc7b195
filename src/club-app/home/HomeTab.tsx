import { lazy } from 'react'
import { useScreen } from '@/ui/use-screen.ts'
import type { ClubAppScope } from '../tabs.ts'

const PhoneHome = lazy(() => import('./PhoneHome.tsx').then((module) => ({ default: module.PhoneHome })))
const ClubDesktopHomeGrid = lazy(() =>
  import('./ClubDesktopHomeGrid.tsx').then((module) => ({ default: module.ClubDesktopHomeGrid })),
)

/** Each width fetches its own page alone. */
export function HomeTab({ club, openTab }: ClubAppScope) {
  const isWide = useScreen('desktop')
  return isWide && club ? (
    <ClubDesktopHomeGrid club={club} openTab={openTab} />
  ) : (
    <PhoneHome club={club} openTab={openTab} />
  )
}
