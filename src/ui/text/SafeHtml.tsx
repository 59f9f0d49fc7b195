import { lazy, Suspense } from 'react'
import { WaitingRows } from '../feedback/States.tsx'

const SanitisedHtml = lazy(() => import('./SanitisedHtml.tsx'))

/** A text stored as HTML, without anything in it that could run, pose as the page or lead astray. */
export const SafeHtml = ({ html }: { html: string }) => (
  <Suspense fallback={<WaitingRows count={3} />}>
    <SanitisedHtml html={html} />
  </Suspense>
)
