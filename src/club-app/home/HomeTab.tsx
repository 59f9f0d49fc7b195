import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import { isScreen, useScreen } from '@/ui/use-screen.ts'
import type { ClubAppScope } from '../tabs.ts'

const PhoneHome = lazyScreen(() =>
  import('./PhoneHome.tsx').then((module) => ({ default: module.PhoneHome })),
)
const ClubDesktopHomeGrid = lazyScreen(() =>
  import('./ClubDesktopHomeGrid.tsx').then((module) => ({ default: module.ClubDesktopHomeGrid })),
)

export const fetchHome = () => (isScreen('desktop') ? ClubDesktopHomeGrid : PhoneHome).fetch()

/** Each width fetches its own page alone. */
export function HomeTab({ club, openTab }: ClubAppScope) {
  const isWide = useScreen('desktop')
  return isWide && club ? (
    <ClubDesktopHomeGrid club={club} openTab={openTab} />
  ) : (
    <PhoneHome club={club} openTab={openTab} />
  )
}
