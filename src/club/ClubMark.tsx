import { lazy, Suspense } from 'react'
import type { EmblemOf } from './ClubEmblem.tsx'
import { ClubLogo } from './ClubLogo.tsx'

/** Most clubs have a logo. */
const ClubEmblem = lazy(() => import('./ClubEmblem.tsx'))

interface ClubMarkProps {
  club: EmblemOf & Parameters<typeof ClubLogo>[0]['club']
  /** In pixels. */
  size?: number
}

/** A club's logo or, without one, its emblem. */
export const ClubMark = ({ club, size = 56 }: ClubMarkProps) => (
  <ClubLogo club={club} size={size} radius="lg" variant="light">
    <Suspense>
      <ClubEmblem club={club} />
    </Suspense>
  </ClubLogo>
)
