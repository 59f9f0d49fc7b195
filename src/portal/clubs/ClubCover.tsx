import type { PublicClub } from '@/club/public-clubs.ts'
import { ownColour } from '@/ui/theme/colour.ts'
import classes from './ClubCover.module.css'

/** Stands in the place of photos that a club doesn't have. */
export const ClubCover = ({ club }: { club: Pick<PublicClub, 'primary_color'> }) => (
  <div className={classes.cover} style={ownColour(club.primary_color)} />
)
