/*
 * Frames a club's open tab with its sidebar in the look read from the club's stored content. That
 * look is read once here and handed down, so the accent, the ground, the font and the navigation
 * agree. The parent holds the open tab; the sidebar changes it through `openTab`, and the screen
 * beside it gets the same object with the club.
 */
import type { ClubRecord } from '@/club/club.ts'
import { useClubContent } from '@/club/content.ts'
import { readDesktopLook } from '@/club/desktop-look.ts'
import { OpenedOver } from '@/club-app/OpenedOver.tsx'
import type { ClubAppScope, ClubAppTab } from '@/club-app/scope.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import type { PanelTab } from '@/core/panel/tabs.ts'
import { IsInApp } from '@/core/shell/PublicPage.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { ClubDesktopSidebar } from './ClubDesktopSidebar.tsx'
import classes from './ClubDesktopView.module.css'
import { usePageGround } from './page-ground.ts'

interface ClubDesktopViewProps {
  club: ClubRecord
  isStaff: boolean
  openTab: OpenTab<PanelTab<ClubAppTab, ClubAppScope>>
}

/** A club's site at a desk: its navigation beside the open tab, in the look that its staff have chosen. */
export function ClubDesktopView({ club, isStaff, openTab }: ClubDesktopViewProps) {
  const { query, getByKey } = useClubContent(club.id)
  const look = readDesktopLook(getByKey, club)
  // Stands above the early return because hooks must run in the same order on each render, even
  // while the content is still loading.
  const ground = usePageGround(look)
  // A look that can't be read leaves the usual one.
  if (query.isLoading && !query.failureCount) return <WaitingState text={club.name} full />
  // The look reaches the styles by two roads: named choices as data attributes for the stylesheet,
  // free values as inline style. An empty font becomes undefined, so the inherited one stays.
  return (
    <AccentTheme color={look.accentColor}>
      <div
        className={classes.frame}
        data-ground={look.bgStyle}
        data-sidebar={look.sidebarTheme}
        style={{ ...ground, fontFamily: look.customFont || undefined }}
      >
        <ClubDesktopSidebar club={club} look={look} isStaff={isStaff} openTab={openTab} />
        <IsInApp value={true}>
          <PanelScreen tab={openTab.tab} data={{ club, openTab }} />
        </IsInApp>
      </div>
      <OpenedOver club={club} />
    </AccentTheme>
  )
}
