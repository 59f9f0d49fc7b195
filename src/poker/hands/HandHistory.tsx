import { type ComponentProps, Suspense } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingRows } from '@/ui/feedback/States.tsx'

const HandHistoryPanel = lazyPart(() => import('./HandHistoryPanel.tsx'))

/** The panel, fetched once somebody wants to see it. */
export const HandHistory = (props: ComponentProps<typeof HandHistoryPanel>) => (
  <Suspense fallback={<WaitingRows />}>
    <HandHistoryPanel {...props} />
  </Suspense>
)
