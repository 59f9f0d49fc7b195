import { UnstyledButton } from '@mantine/core'
import { Crown, TriangleAlert } from 'lucide-react'
import { memo, useId } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowTick } from '@/ui/lists/RowTick.tsx'
import type { Selection } from '@/ui/lists/selection.ts'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import { addonCount, reentryCount } from '../../record/fields.ts'
import { getPlace } from '../ending/places.ts'
import type { Entry } from '../queries.ts'
import { describeSeat, getStackInBigBlinds } from '../seats/seats.ts'
import classes from './EntryRow.module.css'
import { isInPlay, requestedSets } from './entries.ts'
import type { EntryAction, RowAction } from './row-actions.ts'

export type Act = (entry: Entry, action: EntryAction) => void

/** What a list tells about stacks besides their chips. */
export interface StackMarks {
  bigBlind: number | null
  leaderId: string | undefined
  shortestId: string | undefined
}

interface EntryRowProps {
  entry: Entry
  playersPerTable: number | undefined
  paidPlaces: number
  /** The main action first; the others wait behind the row. */
  rowActions: RowAction[]
  stacks?: StackMarks
  /** What tells him from somebody else of his name. */
  apart?: string
  /** He has just left this list. */
  hasLeft: boolean
  isTicked?: boolean
  onTick?: Selection[1]
  act: Act
  onOpen: (id: string) => void
}

/** One player as a list shows him. Pressing the row opens everything that can be done with him. */
export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { entry, playersPerTable, paidPlaces, rowActions, stacks, apart, hasLeft } = props
  const { isTicked, onTick, act, onOpen } = props
  const isOut = entry.status === 'eliminated'
  const main = rowActions.find((rowAction) => !isOut || rowAction.showsWhenOut)
  const place = getPlace(entry)
  const nameId = useId()
  return (
    <Row
      titleId={nameId}
      hasLeft={hasLeft}
      onClick={() => onOpen(entry.id)}
      leading={
        <>
          {onTick && <RowTick id={entry.id} isTicked={isTicked} onTick={onTick} />}
          {isOut && <PlaceBadge place={place} />}
          <PlayerAvatar player={entry.player} />
        </>
      }
      title={
        <>
          {entry.player?.name ?? 'Без имени'}
          {stacks?.leaderId === entry.id && (
            <Crown className={classes.mark} size={16} aria-label="Чиплидер" />
          )}
          {stacks?.shortestId === entry.id && (
            <TriangleAlert className={classes.mark} size={16} aria-label="Самый короткий стек" />
          )}
        </>
      }
      caption={
        <>
          {apart && <span className={classes.apart}>{apart}</span>}
          <EntryDetails entry={entry} playersPerTable={playersPerTable} stacks={stacks} />
        </>
      }
      figure={isOut && place && place <= paidPlaces && <span className={classes.prize}>ПРИЗ</span>}
      actions={
        main && (
          <UnstyledButton
            className={classes.action}
            data-tone={main.tone}
            title={main.title}
            aria-describedby={nameId}
            onClick={() => act(entry, main.action)}
          >
            {main.icon && <main.icon size={16} aria-hidden />}
            <span>{main.label}</span>
          </UnstyledButton>
        )
      }
    />
  )
})

/** Hidden on a phone, where the list's heading says it. */
const STATUS_WORDS: Record<string, string | undefined> = {
  registered: 'ОЖИДАЕТ',
  playing: 'В ИГРЕ',
  eliminated: 'ВЫБЫЛ',
}

/** Where he sits, what he has, and what he asks for. */
export function EntryDetails({
  entry,
  playersPerTable,
  stacks,
}: Pick<EntryRowProps, 'entry' | 'playersPerTable' | 'stacks'>) {
  const [reentries, addons] = [reentryCount(entry), addonCount(entry)]
  const seat = isInPlay(entry) && entry.seat_number
  return (
    <>
      {entry.pending_reentry && <span className={classes.request}>⏳ RE-ENTRY</span>}
      {entry.pending_addon && (
        <span className={classes.request}>⏳ ДОП.{requestedSets(entry) > 1 && ' x2'}</span>
      )}
      <span className={classes.status}>{getPlace(entry) === 1 ? 'ПОБЕДИЛ' : STATUS_WORDS[entry.status]}</span>
      {seat && <span className={classes.seat}>{describeSeat(seat, playersPerTable)}</span>}
      {entry.status === 'eliminated' ? (
        entry.eliminated_at && <span>{formatTime(entry.eliminated_at)}</span>
      ) : (
        <span>
          <span className={classes.chips}>{formatNumber(entry.chips)}</span> фишек
        </span>
      )}
      {stacks && <span>{getStackInBigBlinds(entry.chips, stacks.bigBlind)} BB</span>}
      {entry.ticket_id && <span className={classes.ticket}>🎟️ Вход по билету</span>}
      {reentries > 0 && <span>Re {reentries}</span>}
      {addons > 0 && <span>Доп {addons}</span>}
      <span className={classes.rating}>RPS {formatNumber(entry.player?.elo_rating)}</span>
    </>
  )
}
