import type { Json } from '@/core/backend/database.types.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { addonCount } from '../record/fields.ts'
import {
  type Decision,
  decideAnswer,
  decideConfirmation,
  decideOperation,
  decideStack,
  takeBack,
  toSent,
} from './decisions.ts'
import type { EntryOperation } from './entries/entries.ts'
import { atSeat, type Done, type EntryTexts } from './entries/entry-texts.ts'
import { type EntryContext, placeOf, seatComers, toDone } from './entry-context.ts'
import type { Knocker } from './knockouts/knockouts.ts'
import { writeNowOrLater } from './late-changes.ts'
import type { Entry } from './queries.ts'
import { namesOf, TAKING_BACK_FAILED, tell, tellTakenBack, toTakeBack } from './telling.ts'

const send = (context: EntryContext, decisions: Decision[], failed: string) =>
  writeNowOrLater(context, {
    procedure: 'change_entries',
    args: { p_changes: decisions.map(toSent) as unknown as Json },
    entries: decisions.map(({ entry }) => entry),
    answer: decisions.map(({ entry, change }) => ({
      entry_id: entry.id,
      seat: change.seat_number ?? entry.seat_number,
    })),
    failed,
  })

const comesIn = ({ entry, change }: Decision) => change.status === 'playing' && !entry.seat_number

/** Nobody comes into play without a seat. */
function withSeats(context: EntryContext, decisions: Decision[]): Decision[] {
  const seats = seatComers(
    context,
    decisions.filter(comesIn).map(({ entry }) => entry),
  )
  return decisions.map((decision) => {
    const seat_number = seats.get(decision.entry.player_id)
    return seat_number ? { ...decision, change: { ...decision.change, seat_number } } : decision
  })
}

/** Gives the entries that were changed. */
function store(
  context: EntryContext,
  action: keyof EntryTexts,
  decided: Decision[],
  said: Partial<Done> = {},
) {
  const { done, failed } = context.rules.texts[action]
  const decisions = withSeats(context, decided)
  const ids = decisions.map(({ entry }) => entry.id)
  return context.write({
    ...send(context, decisions, failed),
    name: `${action} ${ids}`,
    done(answers) {
      const seats = new Map(answers.map(({ entry_id, seat }) => [entry_id, seat]))
      const stored = decisions.filter(({ entry }) => seats.has(entry.id))
      const entries = stored.map(({ entry }) => entry)
      const missed = decisions.length - stored.length
      if (missed)
        toast.warning(`Другой директор успел раньше: ${missed}`, 'Эти записи остались без изменений')
      const message = done(toDone(entries, { ...said, missed }))
      const names = namesOf(entries)
      const seated = stored.map((decision) => {
        const seat = comesIn(decision) && seats.get(decision.entry.id)
        return seat ? atSeat(placeOf(context, seat)) : undefined
      })
      const undo = () =>
        context.write({
          ...send(context, stored.map(takeBack), TAKING_BACK_FAILED),
          name: `take back ${action} ${ids}`,
          done: tellTakenBack(message, names),
        })
      const notes = stored.map(({ knocker }) => knocker?.note)
      const offer = toTakeBack(undo)
      if (names.length === 1) return tell(message, { names, notes: [...seated, ...notes], offer })
      const withSeat = names.map((name, index) => [name, seated[index]].filter(Boolean).join(': '))
      return tell(message, { names: withSeat, notes, offer })
    },
  })
}

async function operate(
  context: EntryContext,
  operation: EntryOperation,
  entries: Entry[],
  knocker?: Knocker,
) {
  const { tournament, rules } = context
  const decisions = entries.map((entry) => {
    return { ...decideOperation(entry, tournament, operation, rules.grantedWhenUnset), knocker }
  })
  const [first] = decisions
  if (!first) return undefined
  const setsBefore = addonCount(first.entry)
  const sets = (first.change.additional_sets ?? setsBefore) - setsBefore
  return store(context, operation, decisions, { chips: first.gained, sets })
}

/** What is decided on an entry as the screen shows it. If another director was faster, it changes nothing. */
export const changeActions = (context: EntryContext) => ({
  /** A re-entry, an add-on or the answer to a request; with the knocker where a bounty hangs on it. */
  change: (entry: Entry, operation: EntryOperation, knocker?: Knocker) =>
    operate(context, operation, [entry], knocker),

  /** Answers several requests at once. */
  changeMany: (entries: Entry[], operation: EntryOperation) => operate(context, operation, entries),

  /** They have come and are in play; with the starting stack if they start afresh, whatever they had. */
  confirm(entries: Entry[], startAfresh = false) {
    const decisions = entries.map((entry) => decideConfirmation(entry, context.tournament, startAfresh))
    return store(context, entries.length > 1 ? 'confirmMany' : 'confirm', decisions)
  },

  /** Who entered himself during play sits down when he comes: until then he is expected, like those before the start. */
  seatLater: (entry: Entry) => store(context, 'seatLater', [decideAnswer(entry, new Date().toISOString())]),

  /** The stack as the director counted it. */
  setChips: (entry: Entry, chips: number) =>
    store(context, 'setChips', [decideStack(entry, chips)], { chips }),
})
