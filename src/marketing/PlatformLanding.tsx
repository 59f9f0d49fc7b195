import { useDeferredValue } from 'react'
import { LandingHero } from './landing/LandingHero.tsx'
import { LandingSections } from './landing/LandingSections.tsx'
import { LandingShowcase } from './landing/LandingShowcase.tsx'
import { useWritten } from './landing/use-written.ts'
import { PlatformLayout } from './PlatformLayout.tsx'

/** What the platform gives a club, for somebody who has just heard of it. */
export default function PlatformLanding() {
  // The lower sections are drawn after the first screen: a phone takes as long for them as for all above.
  const hasRest = useDeferredValue(true, false)
  const texts = useWritten()
  return (
    <PlatformLayout head={{ pageSlug: 'home' }} top={<LandingHero texts={texts} />}>
      <LandingShowcase />
      {hasRest && <LandingSections texts={texts} />}
    </PlatformLayout>
  )
}
