import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import classes from './ClubEmblem.module.css'

export interface EmblemOf {
  name: string
  emblem_id: number
  seal_id: number
}

/** In place of a logo, as large as that would be. */
export function ClubEmblem({ club }: { club: EmblemOf }) {
  return (
    <span className={classes.place}>
      <ClanEmblem emblemId={club.emblem_id} sealId={club.seal_id} clanName={club.name} showName={false} />
    </span>
  )
}
