import { backendNow } from '@/core/backend/backend-time.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { addonCount, reentryCount } from '../record/fields.ts'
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
import { type EntryContext, placeOf, seatComers } from './entry-context.ts'
import type { Knocker } from './knockouts/knockouts.ts'
import { perform } from './perform.ts'
import type { Entry } from './queries.ts'
import { noteOvertaken } from './telling.ts'

const toChange = (decisions: Decision[]) => ({
  procedure: 'change_entries' as const,
  args: { p_changes: decisions.map((decision) => toSent(decision)) as unknown as Json },
  entries: decisions.map(({ entry }) => entry),
  answer: decisions.map(({ entry, change }) => ({
    entry_id: entry.id,
    seat: change.seat_number ?? entry.seat_number,
  })),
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

/** Of the second sale on, so that its words differ from those about the first. */
function tellTotals({ entry, change }: Decision) {
  const bought = [
    ['Re-entry', reentryCount(entry), change.reentries],
    ['Доп. наборов', addonCount(entry), change.additional_sets],
  ] as const
  return bought.map(([label, before, after = before]) =>
    after !== before && Math.max(before, after) > 1 ? `${label}: ${after}` : undefined,
  )
}

/** Whoever had come back by the re-entry that is taken from him loses his seat again. */
const isOutAgain = ({ entry, change }: Decision, seat: number | null | undefined) =>
  (change.reentries ?? entry.reentries) < entry.reentries && !!entry.seat_number && seat === null

type Answers = { entry_id: string | null; seat: number | null }[]

/** Gives the entries that were changed. */
function store(
  context: EntryContext,
  action: keyof EntryTexts,
  decided: Decision[],
  said: Partial<Done> = {},
) {
  const decisions = withSeats(context, decided)
  const change = toChange(decisions)
  const madeAt = new Date(backendNow()).toISOString()
  const storedOf = (answers: Answers) =>
    decisions.filter(({ entry }) => answers.some(({ entry_id }) => entry_id === entry.id))
  return perform(context, {
    ...change,
    lateArgs: { p_changes: decisions.map((decision) => toSent(decision, madeAt)) as unknown as Json },
    content: decided.map(({ change }) => change),
    words: context.rules.texts[action],
    outcome(answers) {
      const stored = storedOf(answers)
      const left = decisions.filter((decision) => !stored.includes(decision)).map(({ entry }) => entry)
      const seated = stored.map((decision) => {
        const seat = answers.find(({ entry_id }) => entry_id === decision.entry.id)?.seat
        if (isOutAgain(decision, seat)) return 'снова вне игры'
        return seat && comesIn(decision) ? atSeat(placeOf(context, seat)) : undefined
      })
      const entries = stored.map(({ entry }) => entry)
      const notes = stored.flatMap((decision) => [decision.knocker?.note, ...tellTotals(decision)])
      return { ...said, missed: left.length, entries, seated, notes: [...notes, noteOvertaken(left)] }
    },
    backwards: (answers) => toChange(storedOf(answers).map(takeBack)),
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
  seatLater: (entry: Entry) =>
    store(context, 'seatLater', [decideAnswer(entry, new Date(backendNow()).toISOString())]),

  /** The stack as the director counted it. */
  setChips: (entry: Entry, chips: number, since: Entry) =>
    store(context, 'setChips', [decideStack(entry, chips, since)], { chips }),
})
