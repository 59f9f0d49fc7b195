/*
 * Draws a player's line on the leader board from values that TvTableView has already worked out.
 * All-in goes before the last action, and folding takes away both the cards and the current bet.
 * The two switches only hide parts of the line and change nothing in the data.
 */
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { PlayingCard } from '../../../table-kit/playing-cards/PlayingCard.tsx'
import type { LiveEntrant } from '../live-data.ts'
import { TvActionBadge } from './TvActionBadge.tsx'
import { TvPlace } from './TvPlace.tsx'
import classes from './TvPlayerTile.module.css'

export interface TvPlayer extends LiveEntrant {
  place: number
  /**
   * Rounded to a whole number, so a stack below half a big blind reads 0.
   */
  bigBlinds: number
  /** Of all chips, in per cent. */
  share: number
  /** What his stack is worth, in diamonds. */
  icm: number
}

/**
 * Keys for the two face-down cards; the words are never shown.
 */
const HIDDEN = ['first', 'second']

interface TvPlayerTileProps {
  player: TvPlayer
  /**
   * When false, neither open nor face-down cards are drawn.
   */
  showCards: boolean
  showShare: boolean
}

/** One line of the leader board. */
export function TvPlayerTile({ player, showCards, showShare }: TvPlayerTileProps) {
  const { player_id: id, player_name: name, isFolded, holeCards, currentBet, lastAction } = player
  // Known cards are shown open unless he folded; otherwise isDealtIn decides on two face-down
  // ones, and as it is false after a fold, a folded player shows none. An all-in badge carries
  // currentBet and has no number when that is 0. The share bar is scaled in width: 25 per cent
  // gives a scale of 0.25.
  return (
    <li
      className={classes.player}
      data-acting={player.isActing || undefined}
      data-folded={isFolded || undefined}
    >
      <TvPlace place={player.place} />
      <span className={classes.picture}>
        <PlayerAvatar player={{ id, name, avatar_url: player.avatarUrl }} size="100%" />
        {player.position && <b data-position={player.position}>{player.position}</b>}
      </span>
      <span className={classes.name}>
        <b>{name}</b>
        <span>
          {player.isAllIn ? (
            <TvActionBadge action="all-in" amount={currentBet} />
          ) : (
            <>
              {lastAction && <TvActionBadge action={lastAction} amount={player.lastActionAmount} />}
              {currentBet > 0 && !isFolded && <small>Ставка: {formatNumber(currentBet)}</small>}
            </>
          )}
        </span>
      </span>
      <span className={classes.hole}>
        {showCards && holeCards && !isFolded
          ? holeCards.map((card) => <PlayingCard key={card} card={card} size="showdown" />)
          : showCards &&
            player.isDealtIn &&
            HIDDEN.map((card) => <PlayingCard key={card} faceDown size="showdown" />)}
      </span>
      <span className={classes.figure}>
        <b>{formatNumber(player.chips)}</b>
        <small>({player.bigBlinds} BB)</small>
      </span>
      {player.icm > 0 && (
        <span className={classes.figure} data-icm>
          <b>{formatNumber(player.icm)} 💎</b>
          <small>ICM</small>
        </span>
      )}
      {showShare && <span className={classes.share} style={{ scale: `${player.share / 100} 1` }} />}
    </li>
  )
}
