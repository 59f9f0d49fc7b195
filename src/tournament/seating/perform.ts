import type { Database } from '@/core/backend/database.types.ts'
import { randomId } from '@/core/random-id.ts'
import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { sendTogether } from '@/core/writing/send-together.ts'
import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { isFinished } from '../record/statuses.ts'
import { noteChangedHere } from './entries/changed-here.ts'
import { nameEntries } from './entries/entry-names.ts'
import type { Done, Wording } from './entries/entry-texts.ts'
import { type EntryContext, lineOf, toDone } from './entry-context.ts'
import { type ArgsOf, expectEntries, type LateProcedure } from './expected-entries.ts'
import type { Entry } from './queries.ts'
import { listNames, TAKING_BACK_FAILED, takenBack, tell, toTakeBack } from './telling.ts'

type Returned<Name extends LateProcedure> = Database['public']['Functions'][Name]['Returns']
/** A procedure that returns nothing answers `true`. */
type AnswerOf<Name extends LateProcedure> =
  Returned<Name> extends undefined ? true : NonNullable<Returned<Name>>

/** What is sent for a deed. */
interface Sent<Name extends LateProcedure> {
  procedure: Name
  args: ArgsOf<Name>
  /** What the procedure has to know besides when it comes late. */
  lateArgs?: Partial<ArgsOf<Name>>
  /** The entries that it is about. */
  entries: readonly Entry[]
  /** What it will probably answer. */
  answer: AnswerOf<Name>
}

/** What came of a deed, for the words about it. */
interface Outcome extends Partial<Done> {
  /** Those who were really changed. */
  entries?: readonly Entry[]
  /** Where each of them sits now. */
  seated?: readonly (string | undefined)[]
  notes?: readonly (string | undefined)[]
}

/** The deed that another one takes back. */
export type Undone = NonNullable<WaitingChange['undoes']>

/** Something that a director does to entries. */
export interface Deed<Name extends LateProcedure> extends Sent<Name> {
  /** What it makes of them, where the procedure doesn't say all. */
  content?: unknown
  undoes?: Undone
  words: Wording
  /** The words are about the whole field: nobody is named. */
  isAboutAll?: boolean
  outcome?: (answer: AnswerOf<Name>) => Outcome
  /** The same backwards. */
  backwards?: (answer: AnswerOf<Name>) => Sent<Name>
  /** Another deed that takes this one back. */
  wayBack?: (undone: Undone) => ToastOffer
}

/** How it ended, in words, with the way back. */
function tellOutcome<Name extends LateProcedure>(
  context: EntryContext,
  { entries, words, isAboutAll, outcome, backwards, wayBack }: Deed<Name>,
  undone: Undone,
  nameOf: (entry: Entry) => string,
  answer: AnswerOf<Name>,
) {
  const { entries: changed = entries, seated = [], notes = [], ...done } = outcome?.(answer) ?? {}
  const changedNames = changed.map(nameOf)
  const message = words.done({ ...toDone(changedNames), ...done })
  const takeBack = (sent: Sent<Name>) =>
    perform(context, {
      ...sent,
      undoes: undone,
      words: { done: () => takenBack(message), failed: TAKING_BACK_FAILED },
      isAboutAll,
    })
  const offer = backwards ? toTakeBack(() => takeBack(backwards(answer))) : wayBack?.(undone)
  const names = isAboutAll ? [] : changedNames
  if (names.length === 1) return tell(message, { names, notes: [...seated, ...notes], offer })
  const withSeats = names.map((name, index) => [name, seated[index]].filter(Boolean).join(': '))
  return tell(message, { names: withSeats, notes, offer })
}

/**
 * Does it: it shows at once, waits on the device while there is no connection, says how it ended and offers the way
 * back. Gives what the procedure has answered, or probably will.
 */
export function perform<Name extends LateProcedure>(
  context: EntryContext,
  deed: Deed<Name>,
): Promise<AnswerOf<Name> | undefined> {
  const { content, undoes, procedure, args, lateArgs, entries, answer, words, backwards, wayBack } = deed
  const { shown, tournament } = context
  const sent = { ...args, p_tournament_id: tournament.id }
  // Of two namesakes the words have to say which of them it was about, also when they are read later.
  const nameOf = nameEntries(shown, tournament.players_per_table)
  const about = listNames(entries.map(nameOf))
  const failed = `${words.failed}: ${about}`
  const id = randomId()
  const change = {
    tournament_id: tournament.id,
    action: procedure,
    payload: { ...sent, ...lateArgs } as WaitingChange['payload'],
    undoes,
    title: failed,
  }
  noteChangedHere(entries)
  return context.write({
    id,
    name: `entries ${entries.map(({ id }) => id)}`,
    content: [procedure, content, undoes],
    line: lineOf(tournament),
    failed,
    about,
    // Of one that is over nothing can be undone: a message may still offer it.
    expected: isFinished(tournament.status)
      ? []
      : expectEntries(
          change,
          entries.map(({ id }) => id),
        ),
    whenOffline: { ...change, answer },
    async send() {
      const answer = await sendTogether({ id, action: procedure, payload: sent as WaitingChange['payload'] })
      return (answer ?? true) as AnswerOf<Name>
    },
    // The key goes on from an undo to the deed before.
    isUndoable: !undoes && Boolean(backwards ?? wayBack),
    done: (answer) => tellOutcome(context, deed, { id, action: procedure }, nameOf, answer),
  })
}
