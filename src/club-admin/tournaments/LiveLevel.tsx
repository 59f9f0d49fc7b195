/*
 * Shows the current level and remaining time of one tournament. The outer component reads the
 * tournament by id, and the inner one follows its clock once there is something to follow.
 */
import { isRunning } from '@/tournament/clock/clock.ts'
import { clockText, levelText, standingText } from '@/tournament/clock/levels.ts'
import { useFollowedClock } from '@/tournament/clock/use-followed-clock.ts'
import { type Tournament, useTournament } from '@/tournament/record/queries.ts'
import classes from './LiveLevel.module.css'

const SOON = 300
const LAST_MINUTE = 60

/** The level that is played and its time left; the list doesn't know them to the second. */
export function LiveLevel({ id }: { id: string }) {
  const { data: tournament } = useTournament(id)
  return <p className={classes.level}>{tournament && <Level tournament={tournament} />}</p>
}

function Level({ tournament }: { tournament: Tournament }) {
  const { left, ...clock } = useFollowedClock(tournament)
  // The shorter limit is tested first: 60 seconds left gives "now", 61 to 300 give "soon", and 301
  // gives no mark.
  return (
    <>
      <strong
        className="display"
        data-ends={left <= LAST_MINUTE ? 'now' : left <= SOON ? 'soon' : undefined}
        data-standing={!isRunning(clock) || undefined}
        title={isRunning(clock) ? undefined : standingText(tournament.status)}
      >
        {clockText(left)}
      </strong>
      {levelText(clock, 'LVL')}
    </>
  )
}
