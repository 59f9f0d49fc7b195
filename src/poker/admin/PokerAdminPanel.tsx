import { Stack } from '@mantine/core'
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { PanelStrip } from '@/core/panel/PanelStrip.tsx'
import { RefreshButton } from '@/ui/RefreshButton.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { PokerFigures } from './PokerFigures.tsx'
import { usePokerTotals } from './queries.ts'
import { POKER_TABS } from './tabs.ts'

const IN_DIRECTORS_PANEL = { name: 'section', around: ['tab'] }

/** Everything that administrators do about online poker. */
export default function PokerAdminPanel() {
  const openTab = useTabInAddress(POKER_TABS, IN_DIRECTORS_PANEL)
  const queries = useQueryClient()
  const totals = usePokerTotals()
  const refresh = useMutation({ mutationFn: () => queries.refetchQueries({ type: 'active' }) })
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Управление онлайн-покером"
        caption="Мониторинг, кредиты, столы и история"
      >
        <RefreshButton isBusy={refresh.isPending || totals.isLoading} onClick={() => refresh.mutate()} />
      </SectionHeading>
      <PokerFigures />
      <PanelStrip tabs={POKER_TABS} openTab={openTab} label="Разделы онлайн-покера" hasSections />
      <PanelScreen tab={openTab.tab} data={{}} />
    </Stack>
  )
}
