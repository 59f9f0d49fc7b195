/*
 * Lays marks over a player's picture, chosen from his state at the table. Sitting out goes before
 * the rest: it replaces the words of a fold and keeps the sign for the big blind away, while the
 * level is shown regardless.
 */
import { Clock, Coffee } from 'lucide-react'
import type { TablePlayer } from '../table-state.ts'
import { MOST_ORBITS_OUT, readAbsence, readLevel } from './badges.ts'
import classes from './SeatBadges.module.css'

/** Small marks on a player's picture: his level, and why he isn't dealt in. */
export function SeatBadges({ player }: { player: TablePlayer }) {
  // A missing count becomes 0, which leaves the cup without figures; at 3 it reads 3/4 and
  // readAbsence gives 'warning'.
  const { isFolded, status, sitOutOrbits = 0, waitForBB } = player
  const isSittingOut = status === 'sitting_out'
  const level = readLevel(player.level, player.isVIP)
  return (
    <>
      {(isFolded || isSittingOut) && (
        <span className={classes.cover} data-out={isSittingOut || undefined}>
          {isSittingOut ? 'Sitting Out' : 'Fold'}
        </span>
      )}
      {level && (
        <span className={classes.level} data-tone={level.tone}>
          {level.text}
        </span>
      )}
      {isSittingOut && (
        <span className={classes.out} data-state={readAbsence(sitOutOrbits)}>
          <Coffee aria-hidden />
          {sitOutOrbits > 0 && `${sitOutOrbits}/${MOST_ORBITS_OUT}`}
        </span>
      )}
      {waitForBB && !isSittingOut && (
        <span className={classes.wait}>
          <Clock aria-hidden />
          Wait BB
        </span>
      )}
    </>
  )
}
