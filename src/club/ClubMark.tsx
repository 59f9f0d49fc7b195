import { optional } from '@/ui/feedback/optional.tsx'
import type { EmblemOf } from './ClubEmblem.tsx'
import { ClubLogo } from './ClubLogo.tsx'

/** Most clubs have a logo. */
const ClubEmblem = optional(async () => (await import('./ClubEmblem.tsx')).ClubEmblem)

interface ClubMarkProps {
  club: EmblemOf & Parameters<typeof ClubLogo>[0]['club']
  /** In pixels. */
  size?: number
}

/** A club's logo or, without one, its emblem. */
export const ClubMark = ({ club, size = 56 }: ClubMarkProps) => (
  <ClubLogo club={club} size={size} radius="lg" variant="light">
    <ClubEmblem club={club} />
  </ClubLogo>
)
