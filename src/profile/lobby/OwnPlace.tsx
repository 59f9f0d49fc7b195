/*
 * Shows how the player went out, that he has to wait for a seat, his table and seat, or nothing.
 * The checks run in that order, so a seat number left on an eliminated entry is not shown.
 */
import type { Tournament } from '@/tournament/record/queries.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import { findPlace } from '@/tournament/seating/seats/seats.ts'
import classes from './OwnPlace.module.css'
import { type OwnEntry, useOthersSeated } from './queries.ts'
import { awaitsSeat } from './requests.ts'

interface OwnPlaceProps {
  entry: OwnEntry
  tournament: Tournament
}

/** Where the player sits or, once he is out, how far he came. */
export function OwnPlace({ entry, tournament }: OwnPlaceProps) {
  const areOthersSeated = useOthersSeated(tournament.id)
  // The entry stores one seat number; the table and the place at it are worked out from that and
  // the table size.
  const seat = findPlace(entry.seat_number, tournament.players_per_table ?? undefined)
  if (entry.status === 'eliminated') {
    return (
      <section className={classes.out}>
        <strong>{isOver(tournament.status) ? 'Турнир завершён' : 'Вы выбыли из турнира'}</strong>
        {entry.final_position && <b>{entry.final_position} место</b>}
      </section>
    )
  }
  // Must come before the check for a seat, which would show nothing to a player without one.
  if (awaitsSeat(tournament, entry, areOthersSeated)) {
    return (
      <section className={classes.out}>
        <strong>Ждите места</strong>
        <span>Стол назовёт директор</span>
      </section>
    )
  }
  if (!seat) return null
  return (
    <dl className={classes.seat}>
      <div>
        <dt>Стол</dt>
        <dd>{seat.table}</dd>
      </div>
      <div>
        <dt>Место</dt>
        <dd>{seat.seat}</dd>
      </div>
    </dl>
  )
}
