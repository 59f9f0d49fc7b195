import { clockText } from '@/tournament/clock/levels.ts'
import { useFollowedClock } from '@/tournament/clock/use-followed-clock.ts'
import { type Tournament, useTournament } from '@/tournament/record/queries.ts'
import { formatNumber } from '@/ui/format.ts'
import classes from './LiveLevel.module.css'

const SOON = 300
const LAST_MINUTE = 60

/** The level that is played and its time left; the list doesn't know them to the second. */
export function LiveLevel({ id }: { id: string }) {
  const { data: tournament } = useTournament(id)
  return tournament && <Level tournament={tournament} />
}

function Level({ tournament }: { tournament: Tournament }) {
  const { current_level, current_small_blind, current_big_blind, left } = useFollowedClock(tournament)
  return (
    <>
      {Boolean(current_level) && <span>LVL {current_level}</span>}
      {Boolean(current_level && current_small_blind) && (
        <span>
          {formatNumber(current_small_blind)}/{formatNumber(current_big_blind)}
        </span>
      )}
      <strong
        className={classes.time}
        data-ends={left <= LAST_MINUTE ? 'now' : left <= SOON ? 'soon' : undefined}
      >
        {clockText(left)}
      </strong>
    </>
  )
}
