/*
 * Lays a result out as markup: the player on top, three tiles of figures, then the tournament and
 * the club, and the platform at the foot. All of it comes from the card's fields, and the optional
 * ones decide what is there at all. A missing avatar gives way to a medal, a missing prize to the
 * number of games, and the block with the names goes when both are unknown.
 */
import { Crown, Gamepad2, type LucideIcon, Star, Target, Trophy } from 'lucide-react'
import type { CSSProperties } from 'react'
import { PLATFORM_DOMAIN } from '@/core/settings.ts'
import { formatNumber } from '@/ui/format.ts'
import { getWinRate } from '../form.ts'
import { getMedal, type ResultCard, withSign } from './card.ts'
import classes from './DrawnCard.module.css'

/** The card as it is photographed: its measures are those of the picture, whatever the screen. */
export function DrawnCard(card: ResultCard) {
  // An unknown change counts as 0, and for 0 the rating tile gets no line below it.
  const {
    playerName,
    position,
    totalPlayers,
    eloRating,
    eloChange = 0,
    tournamentName,
    clubName,
    clubColor,
  } = card
  // Zeros for unknown games and wins, so that getWinRate is given numbers.
  const { prizeRps, avatarUrl, globalRank, gamesPlayed = 0, wins = 0 } = card
  // React leaves out an attribute that is undefined, so data-prize and data-club are there or not,
  // and a style can go by that alone. Places 1 to 3 have data-prize.
  return (
    <div className={classes.card} style={{ '--club': clubColor ?? 'var(--accent)' } as CSSProperties}>
      <i className={classes.stripe} data-club={clubColor ? '' : undefined} />
      <header>
        <span className={classes.picture}>
          {avatarUrl ? <img src={avatarUrl} alt="" /> : getMedal(position)}
        </span>
        <div className={classes.about}>
          <h2>{playerName}</h2>
          <p>
            <b className={classes.place} data-prize={position <= 3 || undefined}>
              {position} место{totalPlayers ? ` / ${totalPlayers}` : ''}
            </b>
            {globalRank && <span>#{globalRank} в мире</span>}
          </p>
        </div>
      </header>
      <div className={classes.tiles}>
        <ShareStatTile
          icon={Star}
          label="ELO"
          value={formatNumber(eloRating)}
          subLine={eloChange ? withSign(eloChange) : undefined}
          color={eloChange > 0 ? 'var(--live)' : 'var(--danger)'}
        />
        <ShareStatTile icon={Target} label="Win Rate" value={`${getWinRate({ gamesPlayed, wins })}%`} />
        {prizeRps ? (
          <ShareStatTile icon={Trophy} label="Приз" value={`${formatNumber(prizeRps)} RPS`} />
        ) : (
          <ShareStatTile icon={Gamepad2} label="Игр" value={formatNumber(gamesPlayed)} />
        )}
      </div>
      {(tournamentName || clubName) && (
        <div className={classes.where}>
          {tournamentName && (
            <b>
              <Crown size={16} /> <span>{tournamentName}</span>
            </b>
          )}
          {clubName && (
            <p className={classes.club}>
              <i /> <span>{clubName}</span>
            </p>
          )}
        </div>
      )}
      <footer>
        <b>TAVRELLO</b>
        <span>{PLATFORM_DOMAIN}</span>
      </footer>
    </div>
  )
}

interface ShareStatTileProps {
  icon: LucideIcon
  label: string
  value: string
  subLine?: string
  /**
   * Colours the line below the value, not the value itself.
   */
  color?: string
}

/**
 * The icon is renamed with a capital because JSX takes a lower-case tag for an HTML element.
 */
const ShareStatTile = ({ icon: Icon, label, value, subLine, color }: ShareStatTileProps) => (
  <div>
    <small>
      <Icon size={12} /> {label}
    </small>
    <b>{value}</b>
    {subLine && <span style={{ color }}>{subLine}</span>}
  </div>
)
