import { formatNumber } from '@/ui/text/format.ts'
import { TvActionBadge } from './TvActionBadge.tsx'
import type { TvPlayer } from './TvPlayerTile.tsx'
import classes from './TvTicker.module.css'

/** The list is drawn twice: when the first has left the screen, the animation starts over unseen. */
const GROUPS = ['shown', 'next']
/** The more players, the longer the animation, so that the speed stays the same. */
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
