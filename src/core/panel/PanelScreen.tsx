import { Suspense } from 'react'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { ScreenBoundary } from '../shell/ScreenBoundary.tsx'
import classes from './PanelScreen.module.css'
import type { PanelTab } from './tabs.ts'

interface PanelScreenProps<Data extends object> {
  tab: PanelTab<string, Data>
  /** What the panel knows; every tab's screen gets it. */
  data: Data
  /** Each tab is a page with a heading: until its own is there, it has the tab's name. */
  isPage?: boolean
}

/** The open tab's screen. While it loads, or if it fails, the panel around it stays as it is. */
export const PanelScreen = <Data extends object>({ tab, data, isPage }: PanelScreenProps<Data>) => {
  const { id, label, title = label, hasForms, Screen } = tab
  const waiting = (
    <>
      {isPage && <SectionHeading level={1} title={title} />}
      <WaitingState />
    </>
  )
  const screen = hasForms ? (
    <div className={classes.forms}>
      <Screen {...data} />
    </div>
  ) : (
    <Screen {...data} />
  )
  return (
    <ScreenBoundary screen={id}>
      <Suspense key={id} fallback={waiting}>
        {isPage ? <div className={classes.page}>{screen}</div> : screen}
      </Suspense>
    </ScreenBoundary>
  )
}
