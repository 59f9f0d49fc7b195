/*
 * Draws a club as a row of the list, with its place and its counts under the name.
 */
import { MapPin } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { counted, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './ClubRow.module.css'
import type { MapClub } from './map-clubs.ts'

interface ClubRowProps {
  club: MapClub
  isSelected: boolean
  onClick: () => void
}

/**
 * An empty address falls back to the city just as a null one does; with neither, the line is left
 * out. `isSelected` and `onClick` reach `Row` through the rest, as would any prop added later.
 */
export const ClubRow = ({ club, ...press }: ClubRowProps) => (
  <Row
    leading={<ClubLogo club={club} size={44} />}
    title={club.name}
    caption={
      <>
        {(club.address || club.city) && (
          <div className={classes.line}>
            <MapPin size={13} aria-hidden /> {club.address || club.city}
          </div>
        )}
        <div className={classes.line}>
          {counted(club.members, PLAYERS)} • {counted(club.tournaments, TOURNAMENTS)}
        </div>
      </>
    }
    {...press}
  />
)
