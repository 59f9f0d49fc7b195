import { Suspense } from 'react'
import { WaitingState } from '@/ui/States.tsx'
import { ScreenBoundary } from '../shell/ScreenBoundary.tsx'
import type { PanelTab } from './tabs.ts'

interface PanelScreenProps<Data extends object> {
  tab: PanelTab<string, Data>
  /** What the panel knows; every tab's screen gets it. */
  data: Data
}

/** The open tab's screen. While it loads, or if it fails, the panel around it stays as it is. */
export const PanelScreen = <Data extends object>({ tab: { id, Screen }, data }: PanelScreenProps<Data>) => (
  <ScreenBoundary screen={id}>
    <Suspense key={id} fallback={<WaitingState />}>
      <Screen {...data} />
    </Suspense>
  </ScreenBoundary>
)
