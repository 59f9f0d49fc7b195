/*
 * Draws one player's row in a list, with the details line exported for use on its own. The row
 * decides from the entry's status what to show: a player who is out gets a place badge and perhaps
 * a prize mark, the others get buttons for their offers. It keeps no state; presses go up through
 * act and onOpen.
 */
import { UnstyledButton } from '@mantine/core'
import { ChevronRight } from 'lucide-react'
import { memo } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { formatNumber, formatTime } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { addonCount, reentryCount } from '../structures/tournament-fields.ts'
import classes from './EntryRow.module.css'
import { isInPlay, requestedSets } from './entries.ts'
import type { EntryDeed, Offer } from './entry-offers.ts'
import { getPlace } from './places.ts'
import type { Registration } from './queries.ts'
import { describeSeat } from './seats.ts'

/**
 * Gets the entry together with the deed, so one handler can serve all rows and offers.
 */
export type Act = (entry: Registration, deed: EntryDeed) => void

interface EntryRowProps {
  entry: Registration
  playersPerTable: number | undefined
  /** The main offer first; without room for more, the others wait behind the row. */
  offers: Offer[]
  showsAllOffers: boolean
  /** He has just left this list. */
  hasLeft: boolean
  act: Act
  onOpen: (id: string) => void
}

/**
 * The last place that carries the prize mark: an eliminated player in place 3 has it, one in place
 * 4 doesn't.
 */
const PRIZE_PLACES = 3

/** One player as a list shows him. Pressing the row opens everything that can be done with him. */
export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { entry, playersPerTable, offers, showsAllOffers, hasLeft, act, onOpen } = props
  // The order of offers matters here, since a narrow row keeps just the first. An empty list gives
  // no button.
  const shownOffers = showsAllOffers ? offers : offers.slice(0, 1)
  const isOut = entry.status === 'eliminated'
  const place = getPlace(entry)
  // While the row lingers, inert keeps it from being pressed or focused. The data-left attribute
  // is left out altogether when false, so a style can select on its presence.
  return (
    <li className={classes.row} data-left={hasLeft || undefined} inert={hasLeft}>
      {isOut && <PlaceBadge place={place} />}
      <PlayerAvatar player={entry.player} />
      <div className={classes.about}>
        <UnstyledButton className={classes.name} onClick={() => onOpen(entry.id)}>
          {entry.player?.name ?? 'Без имени'}
        </UnstyledButton>
        <EntryDetails entry={entry} playersPerTable={playersPerTable} />
      </div>
      {isOut && place && place <= PRIZE_PLACES && <span className={classes.prize}>ПРИЗ</span>}
      {!isOut && (
        <div className={classes.offers}>
          {shownOffers.map(({ deed, label, title, icon: Icon, tone, isOff }) => (
            <UnstyledButton
              key={deed}
              className={classes.offer}
              data-tone={tone}
              title={title}
              disabled={isOff?.(entry)}
              onClick={() => act(entry, deed)}
            >
              {Icon && <Icon size={16} aria-hidden />}
              {label}
            </UnstyledButton>
          ))}
        </div>
      )}
      <ChevronRight className={classes.more} size={18} aria-hidden />
    </li>
  )
})

/** Where he sits, what he has, and what he asks for. */
export function EntryDetails({ entry, playersPerTable }: Pick<EntryRowProps, 'entry' | 'playersPerTable'>) {
  const [reentries, addons] = [reentryCount(entry), addonCount(entry)]
  // This is false for a player not in play and null for one without a seat; React renders nothing
  // for either.
  const seat = isInPlay(entry) && entry.seat_number
  // For a player who is out, the time of elimination takes the place of the chips, or «Выбыл» if
  // no time is recorded. Counts of re-entries and add-ons appear only above zero, and a missing
  // rating reads as 0.
  return (
    <div className={classes.details}>
      {entry.pending_reentry && <span className={classes.request}>RE</span>}
      {entry.pending_addon && (
        <span className={classes.request}>{requestedSets(entry) > 1 ? 'ДОП x2' : 'ДОП'}</span>
      )}
      {seat && <span className={classes.seat}>{describeSeat(seat, playersPerTable)}</span>}
      {entry.status === 'eliminated' ? (
        <span>{entry.eliminated_at ? formatTime(entry.eliminated_at) : 'Выбыл'}</span>
      ) : (
        <span className={classes.chips}>{formatNumber(entry.chips)}</span>
      )}
      {reentries > 0 && <span>Re {reentries}</span>}
      {addons > 0 && <span>Доп {addons}</span>}
      <span>RPS {entry.player?.elo_rating ?? 0}</span>
    </div>
  )
}
