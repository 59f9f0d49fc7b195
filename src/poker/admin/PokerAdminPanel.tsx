import { Stack } from '@mantine/core'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { PanelStrip } from '@/core/panel/PanelStrip.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { POKER_TABS } from './tabs.ts'

const IN_DIRECTORS_PANEL = { name: 'section', around: ['tab'] }

/** Everything that administrators do about online poker. */
export default function PokerAdminPanel() {
  const openTab = useTabInAddress(POKER_TABS, IN_DIRECTORS_PANEL)
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Управление онлайн-покером" />
      <PanelStrip tabs={POKER_TABS} openTab={openTab} label="Разделы онлайн-покера" hasSections />
      <PanelScreen tab={openTab.tab} data={{}} />
    </Stack>
  )
}
