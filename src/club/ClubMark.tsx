import { resolveImageUrl } from '@/core/files/images.ts'
import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { ownColour } from '@/ui/theme/colour.ts'
import classes from './ClubMark.module.css'

interface ClubMarkProps {
  club: {
    name: string
    logo_url: string | null
    emblem_id: number
    seal_id: number
    primary_color: string | null
  }
}

/** A club's logo or, without one, its emblem. */
export const ClubMark = ({ club }: ClubMarkProps) => (
  <span className={classes.mark} style={ownColour(club.primary_color)}>
    <StorageImage
      src={resolveImageUrl(club.logo_url)}
      alt=""
      fallback={
        <ClanEmblem
          emblemId={club.emblem_id}
          sealId={club.seal_id}
          clanName={club.name}
          size="sm"
          showName={false}
        />
      }
    />
  </span>
)
