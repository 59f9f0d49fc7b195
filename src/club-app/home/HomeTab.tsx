/*
 * Chooses between the phone and the desktop start page, each loaded on demand as a module of its
 * own. fetchHome picks one by screen size so that it can be loaded ahead of rendering, while
 * HomeTab follows the screen through a hook.
 */
import { VisuallyHidden } from '@mantine/core'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { isScreen, useScreen } from '@/ui/theme/use-screen.ts'
import type { ClubAppScope } from '../scope.ts'

/**
 * The pages are named exports, so the module is reshaped into the `default` form that lazy loading
 * expects.
 */
const PhoneHome = lazyScreen(() =>
  import('./PhoneHome.tsx').then((module) => ({ default: module.PhoneHome })),
)
const ClubDesktopHomeGrid = lazyScreen(() =>
  import('./ClubDesktopHomeGrid.tsx').then((module) => ({ default: module.ClubDesktopHomeGrid })),
)

/**
 * Called outside of rendering, so it asks isScreen once instead of using the hook.
 */
export const fetchHome = () => (isScreen('desktop') ? ClubDesktopHomeGrid : PhoneHome).fetch()

/** A phone fetches only the phone's page, a desktop only its own. */
export function HomeTab({ club, openTab }: ClubAppScope) {
  // The desktop page requires a club record, so the page for all clubs is PhoneHome at any width.
  const isWide = useScreen('desktop')
  return (
    <>
      {/* It can be read beside the page already. */}
      <VisuallyHidden component="h1">{club?.name ?? platformName()}</VisuallyHidden>
      {isWide && club ? (
        <ClubDesktopHomeGrid club={club} openTab={openTab} />
      ) : (
        <PhoneHome club={club} openTab={openTab} />
      )}
    </>
  )
}
