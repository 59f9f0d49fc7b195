/*
 * Renders the facts about one entry as a row of separate pieces, for the caption of a list row as
 * well as for the head of the sheet. The length of the words is chosen once from two sets with the
 * same keys, and the status of the entry decides which pieces appear. The stack is worded by a
 * function of its own, which needs no entry.
 */
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import { addonCount, reentryCount } from '../../record/fields.ts'
import { getPlace } from '../ending/places.ts'
import type { Entry } from '../queries.ts'
import { describeSeat, getSeatAtTable, getStackInBigBlinds, getTableNumber } from '../seats/seats.ts'
import classes from './EntryDetails.module.css'
import { isInPlay, requestedSets, WITH_TICKET } from './entries.ts'

/** What a list tells about stacks besides their chips. */
export interface StackMarks {
  bigBlind: number | null
  leaderId: string | undefined
  shortestId: string | undefined
}

/** A stack as a list compares it, with its unit. */
export const describeStack = (chips: number, stacks?: StackMarks): [figure: string, unit: string] =>
  stacks
    ? [`${(chips / 1000).toFixed(1)}K`, `${getStackInBigBlinds(chips, stacks.bigBlind)}BB`]
    : [formatNumber(chips), 'фишек']

/**
 * A status without a word here gives an empty piece rather than an error, hence the undefined in
 * the type.
 */
const STATUS_WORDS: Record<string, string | undefined> = {
  registered: 'ОЖИДАЕТ',
  playing: 'В ИГРЕ',
  eliminated: 'ВЫБЫЛ',
}

const LONG = {
  reentry: '⏳ RE-ENTRY',
  addon: '⏳ ДОП.',
  reentries: 'Re ',
  addons: 'Доп ',
  seat: describeSeat,
}
/**
 * Typed after the long set, so a key added there has to be added here as well.
 */
const SHORT: typeof LONG = {
  reentry: '⏳RE',
  addon: '⏳A',
  reentries: 'RE',
  addons: 'A',
  // Table 2, seat 5 reads С2М5. It has no ' • ' in it, so it stays one piece when the seat is
  // split for display.
  seat: (seat, playersPerTable) =>
    `С${getTableNumber(seat, playersPerTable)}М${getSeatAtTable(seat, playersPerTable)}`,
}

interface EntryDetailsProps {
  entry: Entry
  playersPerTable: number | undefined
  /** In letters, where the list's heading or the room says the rest. */
  isShort?: boolean
  /** The stack stands elsewhere. */
  hidesStack?: boolean
  stacks?: StackMarks
  /** Heads the sum of his re-entries and add-ons while he plays. */
  boughtLabel?: string
}

/** Where he sits, what he has, and what he asks for. */
export function EntryDetails(props: EntryDetailsProps) {
  const { entry, playersPerTable, isShort, hidesStack, stacks, boughtLabel } = props
  const words = isShort ? SHORT : LONG
  const [reentries, addons] = [reentryCount(entry), addonCount(entry)]
  const seat = entry.seat_number ? words.seat(entry.seat_number, playersPerTable) : '—'
  // With marks, 12500 chips read 12.5K and the unit is the stack in big blinds; without them the
  // figure is the full number.
  const [chips, unit] = describeStack(entry.chips, stacks)
  const isOut = entry.status === 'eliminated'
  // Decides between one sum and two counts, so that purchases are not told twice. Two re-entries
  // and one add-on read '3 (2 + 1)' after the label; in short form, without a label or out of
  // play, they stand apart and a count of zero is left out.
  const isSummed = boughtLabel && !isShort && isInPlay(entry)
  return (
    <>
      {entry.pending_reentry && <b className={classes.request}>{words.reentry}</b>}
      {entry.pending_addon && (
        <b className={classes.request}>
          {words.addon}
          {requestedSets(entry) > 1 && ' x2'}
        </b>
      )}
      {!isShort && (
        <span className={classes.status}>
          {getPlace(entry) === 1 ? 'ПОБЕДИЛ' : STATUS_WORDS[entry.status]}
        </span>
      )}
      {isInPlay(entry) &&
        seat.split(' • ').map((part) => (
          <span key={part} className={classes.seat}>
            {part}
          </span>
        ))}
      {isOut && entry.eliminated_at && <span>{formatTime(entry.eliminated_at)}</span>}
      {!isOut && !hidesStack && (
        <span>
          <span className={classes.chips}>{chips}</span> {!(isShort && seat && !stacks) && unit}
        </span>
      )}
      {entry.ticket_id && <span className={classes.ticket}>{WITH_TICKET}</span>}
      {isSummed && (
        <span>
          {boughtLabel} {reentries + addons}
          {reentries + addons > 0 && ` (${reentries} + ${addons})`}
        </span>
      )}
      {!isSummed && reentries > 0 && (
        <span>
          {words.reentries}
          {reentries}
        </span>
      )}
      {!isSummed && addons > 0 && (
        <span>
          {words.addons}
          {addons}
        </span>
      )}
      {!isShort && <span>RPS {formatNumber(entry.player?.elo_rating)}</span>}
    </>
  )
}
