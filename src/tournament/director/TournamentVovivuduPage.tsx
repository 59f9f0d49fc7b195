/*
 * Assembles the director page around one selected tournament. The list query gives the
 * tournaments, the selection picks one of them, the clock is built for it, and useTournamentNow
 * combines the two into the tournament that the tabs receive. The tab in the address decides which
 * screen is drawn, and the screen waits for the list inside QueryState while the panel around it
 * is already visible. Before that, prepare can start the requests and the tab's code early.
 */
import { VisuallyHidden } from '@mantine/core'
import { Globe, Settings } from 'lucide-react'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { isUuid } from '@/core/is-uuid.ts'
import type { PanelAction } from '@/core/panel/navigation.ts'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { Panel } from '@/core/panel/Panel.tsx'
import { PanelNotices } from '@/core/panel/PanelNotices.tsx'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { fetchTab } from '@/core/panel/tabs.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { OfflineIndicator } from '@/offline/OfflineIndicator.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { ShortenedName } from '@/ui/text/ShortenedName.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { ClockBar } from '../clock/display/ClockBar.tsx'
import { DIRECTOR_PAGE } from '../clock/screens.ts'
import { useTournamentClock, useTournamentNow } from '../clock/use-tournament-clock.ts'
import { useClockVoice } from '../clock/voice/use-clock-voice.ts'
import { useRequestCount } from '../seating/queries.ts'
import { ActiveTournament } from './ActiveTournament.tsx'
import { askForPlay } from './club/ask-for-tournament.ts'
import { askForTournamentList, useTournamentList } from './queries.ts'
import { type DirectorTab, VOVIVUDU_MORE_TABS, VOVIVUDU_STRIP, VOVIVUDU_TABS } from './tabs.ts'
import { findSelectedTournament, useSelectedTournament } from './use-selected-tournament.ts'

/** The others begin with their content: what they are stands in the strip above it. */
const TITLED_TABS: DirectorTab[] = ['overview', 'tournaments', 'sync', 'online-poker']

/**
 * Used twice, in the panel's actions and in the sheet, so both places offer the same ways out.
 */
const ELSEWHERE: PanelAction[] = [
  { label: 'Сайт', icon: Globe, to: '/' },
  { label: 'Админка', icon: Settings, to: '/admin' },
]

/**
 * Returns just the promise of the tab; the data requests are started beside it and are not awaited
 * here.
 */
export function prepare() {
  // Without a stored session nothing is requested and undefined is returned.
  if (!getStoredSession()) return
  askForTournamentList()
  const selected = findSelectedTournament()
  // The remembered selection is checked first, so a missing or malformed id sends no request.
  if (isUuid(selected)) askForPlay(selected)
  return fetchTab(VOVIVUDU_TABS)
}

/** Runs the selected tournament: its clock, its players and its structure. */
export default function TournamentVovivuduPage() {
  const list = useTournamentList()
  // The tournament as the list has it. The clock is built from this one, not from the combined
  // value below, which itself needs the clock.
  const { selected: listed, selectTournament } = useSelectedTournament(list.data)
  // The voice settings are spread in last and follow the same listed tournament.
  const clock = useTournamentClock({
    tournament: listed,
    screen: DIRECTOR_PAGE,
    ...useClockVoice(listed?.id),
  })
  // From here on the page uses this value for the title, the sidebar and the tabs, so they agree
  // with one another.
  const selected = useTournamentNow(listed, clock)
  // Becomes the waiting number on the players tab.
  const requests = useRequestCount(selected)
  // Also drives what surrounds the screen: on the overview tab the clock bar and the tournament's
  // name in the header are left out.
  const openTab = useTabInAddress(VOVIVUDU_TABS)
  // What a tab gets apart from the list, which is added once QueryState has it.
  const shared = { selectedTournament: selected, selectTournament, clock, openTab }
  return (
    <Panel
      tabs={VOVIVUDU_TABS}
      openTab={openTab}
      waiting={{ players: requests.data }}
      label="Разделы турнира"
      logo={<BrandMark />}
      title={platformName().toUpperCase()}
      caption="tournament director"
      subject={
        selected &&
        openTab.tab.id !== 'overview' && (
          <>
            {selected.status === 'running' && <LiveDot />}
            <ShortenedName name={selected.name} />
          </>
        )
      }
      actions={ELSEWHERE}
      sidebarTop={(isExpanded) => isExpanded && selected && <ActiveTournament tournament={selected} />}
      strip={VOVIVUDU_STRIP}
      sheet={{ tabs: VOVIVUDU_MORE_TABS, actions: ELSEWHERE }}
    >
      <PanelNotices>
        <OfflineIndicator />
      </PanelNotices>
      {clock && openTab.tab.id !== 'overview' && <ClockBar clock={clock} />}
      {!TITLED_TABS.includes(openTab.tab.id) && (
        <VisuallyHidden component="h1">{openTab.tab.title ?? openTab.tab.label}</VisuallyHidden>
      )}
      <QueryState query={list}>
        {(tournaments) => <PanelScreen tab={openTab.tab} data={{ ...shared, tournaments }} />}
      </QueryState>
    </Panel>
  )
}
