import { formatNumber } from '@/ui/text/format.ts'
import { TvActionBadge } from './TvActionBadge.tsx'
import type { TvPlayer } from './TvPlayerTile.tsx'
import classes from './TvTicker.module.css'

/** Two equal groups, so that the line never ends. */
const GROUPS = ['shown', 'next']
/** About as fast for few players as for many. */
const SECONDS_EACH = 12

export const TvTicker = ({ players }: { players: readonly TvPlayer[] }) => (
  <div className={classes.ticker} aria-hidden>
    <div style={{ animationDuration: `${players.length * SECONDS_EACH}s` }}>
      {GROUPS.map((group) => (
        <ul key={group}>
          {players.map(
            ({ player_id, player_name, chips, bigBlinds, isFolded, lastAction, lastActionAmount }) => (
              <li key={player_id} data-folded={isFolded || undefined}>
                {player_name}: <b>{formatNumber(chips)}</b> ({bigBlinds} BB)
                {lastAction && <TvActionBadge action={lastAction} amount={lastActionAmount} />}
              </li>
            ),
          )}
        </ul>
      ))}
    </div>
  </div>
)
