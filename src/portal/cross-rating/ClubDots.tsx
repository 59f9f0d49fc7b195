/*
 * Draws clubs as coloured dots, up to a given number, and counts the rest.
 */
import { isColour } from '@/ui/theme/colour.ts'
import classes from './ClubDots.module.css'

export interface ColouredClub {
  id: string
  name: string
  color: string | null
}

interface ClubDotsProps<Club extends ColouredClub> {
  clubs: readonly Club[]
  /** The others are only counted. */
  most?: number
  describe?: (club: Club) => string
}

/** Where somebody plays, at a glance: each club by its colour. */
export function ClubDots<Club extends ColouredClub>(props: ClubDotsProps<Club>) {
  const { clubs, most = clubs.length, describe = ({ name }) => name } = props
  if (!clubs.length) return '—'
  // Six clubs with most at 4 give four dots and +2. When most exceeds the number of clubs this is
  // negative and nothing is added.
  const more = clubs.length - most
  // The label names all clubs, including those without a dot, so a screen reader gets the full
  // list. A colour that isColour refuses is left undefined, and the stylesheet decides.
  return (
    <span className={classes.dots} role="img" aria-label={clubs.map(describe).join(', ')}>
      {clubs.slice(0, most).map((club) => (
        <i
          key={club.id}
          title={describe(club)}
          style={{ background: isColour(club.color) ? club.color : undefined }}
        />
      ))}
      {more > 0 && <span>+{more}</span>}
    </span>
  )
}
