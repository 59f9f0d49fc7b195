import { LandingHero } from './landing/LandingHero.tsx'
import { LandingSections } from './landing/LandingSections.tsx'
import { LandingShowcase } from './landing/LandingShowcase.tsx'
import { PlatformLayout } from './PlatformLayout.tsx'

/** What the platform gives a club, for somebody who has just heard of it. */
export default function PlatformLanding() {
  return (
    <PlatformLayout head={{ pageSlug: 'home' }} top={<LandingHero />}>
      <LandingShowcase />
      <LandingSections />
    </PlatformLayout>
  )
}
