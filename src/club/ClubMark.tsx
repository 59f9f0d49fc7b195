import { lazy, Suspense } from 'react'
import { resolveImageUrl } from '@/core/files/images.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { ownColour } from '@/ui/theme/colour.ts'
import classes from './ClubMark.module.css'

/** Most clubs have a logo. */
const ClanEmblem = lazy(() =>
  import('@/player/family/ClanEmblem.tsx').then((module) => ({ default: module.ClanEmblem })),
)

interface ClubMarkProps {
  club: {
    name: string
    logo_url: string | null
    emblem_id: number
    seal_id: number
    primary_color: string | null
  }
  /** In pixels. */
  size?: number
}

/** A club's logo or, without one, its emblem. */
export const ClubMark = ({ club, size = 56 }: ClubMarkProps) => (
  <span className={classes.mark} style={{ ...ownColour(club.primary_color), width: size, height: size }}>
    <StorageImage
      src={resolveImageUrl(club.logo_url)}
      alt=""
      fallback={
        <Suspense>
          <ClanEmblem
            emblemId={club.emblem_id}
            sealId={club.seal_id}
            clanName={club.name}
            size="sm"
            showName={false}
            className={classes.emblem}
          />
        </Suspense>
      }
    />
  </span>
)
