import type { ComponentProps, ReactNode } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { PanelBar } from '@/core/panel/PanelBar.tsx'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import type { PanelTab } from '@/core/panel/tabs.ts'
import { IsInApp } from '@/core/shell/PublicPage.tsx'
import { barColours } from './bar-colours.ts'
import classes from './ClubPlayerApp.module.css'
import { OpenedOver } from './OpenedOver.tsx'
import type { ClubAppScope, ClubAppTab } from './scope.ts'
import { CLUB_APP_TAB_BAR, CLUB_APP_TABS } from './tabs.ts'

interface ClubPlayerAppProps {
  club: ClubRecord | null
  tabs?: readonly PanelTab<ClubAppTab, ClubAppScope>[]
  /** Those for the thumb. */
  bar?: readonly ClubAppTab[]
  openTab: OpenTab<PanelTab<ClubAppTab, ClubAppScope>>
  /** The top of every tab, which the place around the app brings. */
  header: ReactNode
  /** How it is framed where a sidebar stands in the header's place. The open tab stays the same one. */
  desk?: ComponentProps<'div'>
  /** What floats above the bar. */
  children?: ReactNode
}

/** A header, the open tab, and on phones a bar for the thumb. */
export const ClubPlayerApp = ({
  club,
  tabs = CLUB_APP_TABS,
  bar = CLUB_APP_TAB_BAR,
  openTab,
  header,
  desk,
  children,
}: ClubPlayerAppProps) => (
  <div className={classes.app} style={barColours(club?.secondary_color)} {...desk}>
    {header}
    <IsInApp value={true}>
      <PanelScreen tab={openTab.tab} data={{ club, openTab }} />
    </IsInApp>
    <PanelBar
      tabs={tabs}
      openTab={openTab}
      label="Разделы клуба"
      bar={bar}
      sheet={{ tabs: [] }}
      actions={[]}
    />
    <OpenedOver club={club} />
    {children}
  </div>
)
