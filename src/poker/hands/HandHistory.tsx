import { type ComponentProps, lazy, Suspense } from 'react'
import { WaitingRows } from '@/ui/feedback/States.tsx'

const HandHistoryPanel = lazy(() => import('./HandHistoryPanel.tsx'))

/** The panel, fetched once somebody wants to see it. */
export const HandHistory = (props: ComponentProps<typeof HandHistoryPanel>) => (
  <Suspense fallback={<WaitingRows />}>
    <HandHistoryPanel {...props} />
  </Suspense>
)
