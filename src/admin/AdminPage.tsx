/*
 * Frames the console: the tab in the address decides which screen stands inside the panel, and the
 * same openTab is passed down, so that a screen can lead to another tab.
 */
import { Globe, Trophy } from 'lucide-react'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { Panel } from '@/core/panel/Panel.tsx'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { ADMIN_MOBILE_TABS, ADMIN_MORE_TABS, ADMIN_TABS } from './tabs.ts'

/**
 * Tabs that are in neither mobile list. They close the sheet, so a tab added to ADMIN_TABS alone
 * can still be reached there.
 */
const OTHER_TABS = ADMIN_TABS.map(({ id }) => id).filter(
  (id) => !ADMIN_MOBILE_TABS.includes(id) && !ADMIN_MORE_TABS.includes(id),
)

/** The platform's own console, for its administrators. */
export default function AdminPage() {
  const openTab = useTabInAddress(ADMIN_TABS)
  return (
    <Panel
      tabs={ADMIN_TABS}
      openTab={openTab}
      label="Разделы консоли"
      logo={<Trophy size={26} aria-hidden />}
      title={platformName().toUpperCase()}
      badge="ADMIN"
      caption="панель управления"
      actions={[
        { label: 'Директор', icon: Trophy, to: '/vovivudu' },
        { label: 'Сайт', icon: Globe, to: '/' },
      ]}
      bar={ADMIN_MOBILE_TABS}
      sheet={{ title: 'Разделы', tabs: [...ADMIN_MORE_TABS, ...OTHER_TABS] }}
    >
      <PanelScreen isPage tab={openTab.tab} data={{ openTab }} />
    </Panel>
  )
}
