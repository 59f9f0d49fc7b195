/*
 * Lays out the administration of online poker: a heading with a refresh button and figures, then a
 * strip of tabs and the screen of the open one. Which tab and which dialog are open is kept in the
 * address, not in state of this component. Both dialogs hang on the same `dialog` value, so at
 * most one of them is open.
 */
import { Stack } from '@mantine/core'
import { useQueryClient } from '@tanstack/react-query'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { PanelStrip } from '@/core/panel/PanelStrip.tsx'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './PokerAdminPanel.module.css'
import { PokerFigures } from './PokerFigures.tsx'
import { usePokerTotals } from './queries.ts'
import { POKER_TABS } from './tabs.ts'

/**
 * Imported dynamically, so the code of a dialog need not come with the panel itself.
 */
const MassCreditDialog = optional(async () => (await import('./credits/MassCreditDialog.tsx')).default)
const CreateTableDialog = optional(async () => (await import('./tables/CreateTableDialog.tsx')).default)

/**
 * Stands outside the component, so each render passes the same object.
 */
const IN_DIRECTORS_PANEL = { name: 'section', around: ['tab'] }

/** Everything that administrators do about online poker. */
export default function PokerAdminPanel() {
  const openTab = useTabInAddress(POKER_TABS, IN_DIRECTORS_PANEL)
  // `table` and `credits` each open their dialog; any other value opens neither.
  const dialog = useInAddress('dialog')
  // Refetches by `active`: queries in use on the screen are asked again, those merely left in the
  // cache are not.
  const queries = useQueryClient()
  // Only the loading state is read here, for the button; `PokerFigures` calls the same hook for
  // the numbers.
  const totals = usePokerTotals()
  return (
    <Stack gap="lg">
      <div className={classes.head}>
        <SectionHeading
          level={1}
          title="Управление онлайн-покером"
          caption="Мониторинг, кредиты, столы и история"
        />
        <RefreshButton isBusy={totals.isLoading} onClick={() => queries.refetchQueries({ type: 'active' })} />
        <div className={classes.figures}>
          <PokerFigures />
        </div>
      </div>
      <PanelStrip tabs={POKER_TABS} openTab={openTab} label="Разделы онлайн-покера" hasSections />
      <PanelScreen tab={openTab.tab} data={{}} />
      <OnceOpen isOpen={dialog.value === 'table'} onClose={dialog.close}>
        <CreateTableDialog opened={dialog.value === 'table'} onClose={dialog.close} />
      </OnceOpen>
      <OnceOpen isOpen={dialog.value === 'credits'} onClose={dialog.close}>
        <MassCreditDialog opened={dialog.value === 'credits'} onClose={dialog.close} />
      </OnceOpen>
    </Stack>
  )
}
