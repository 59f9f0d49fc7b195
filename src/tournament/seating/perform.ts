import { backendClient } from '@/core/backend/backend-client.ts'
import type { Database } from '@/core/backend/database.types.ts'
import type { WaitingChange } from '@/core/writing/device-queue.ts'
import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { isFinished } from '../record/statuses.ts'
import { noteChangedHere } from './entries/changed-here.ts'
import { nameEntries } from './entries/entry-names.ts'
import type { Done, Wording } from './entries/entry-texts.ts'
import { type EntryContext, toDone } from './entry-context.ts'
import { type ArgsOf, expectEntries, type LateProcedure } from './expected-entries.ts'
import type { Entry } from './queries.ts'
import { TAKING_BACK_FAILED, takenBack, tell, toTakeBack } from './telling.ts'

/** A dead connection reports no error: after this long a change waits on the device. */
const LONGEST_WAIT_MS = 8000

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

/** Something that a director does to entries. */
export interface Deed<Name extends LateProcedure> extends Sent<Name> {
  /** Different deeds run side by side, the same one only once at a time. */
  name: string
  words: Wording
  /** The words are about the whole field: nobody is named. */
  isAboutAll?: boolean
  outcome?: (answer: AnswerOf<Name>) => Outcome
  /** Another deed, or the same backwards. */
  wayBack?: ToastOffer | ((answer: AnswerOf<Name>) => Sent<Name>)
}

/** How it ended, in words, with the way back. */
function tellOutcome<Name extends LateProcedure>(
  context: EntryContext,
  { name, entries, words, isAboutAll, outcome, wayBack }: Deed<Name>,
  nameOf: (entry: Entry) => string,
  answer: AnswerOf<Name>,
) {
  const { entries: changed = entries, seated = [], notes = [], ...done } = outcome?.(answer) ?? {}
  const changedNames = changed.map(nameOf)
  const message = words.done({ ...toDone(changedNames), ...done })
  const takeBack = (sent: Sent<Name>) =>
    perform(context, {
      ...sent,
      name: `take back ${name}`,
      words: { done: () => takenBack(message), failed: TAKING_BACK_FAILED },
      isAboutAll,
    })
  const offer = typeof wayBack === 'function' ? toTakeBack(() => takeBack(wayBack(answer))) : wayBack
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
  const { name, procedure, args, lateArgs, entries, answer, words } = deed
  const { shown, tournament } = context
  const sent = { ...args, p_tournament_id: tournament.id }
  // Of two namesakes the words have to say which of them it was about, also when they are read later.
  const nameOf = nameEntries(shown, tournament.players_per_table)
  const [who = 'Игрок', ...others] = entries.map(nameOf)
  const failed = `${words.failed}: ${who}${others.length ? ` и ещё ${others.length}` : ''}`
  const change = {
    tournament_id: tournament.id,
    action: procedure,
    payload: { ...sent, ...lateArgs } as WaitingChange['payload'],
    title: failed,
  }
  noteChangedHere(entries)
  return context.write({
    name,
    failed,
    // Of one that is over nothing can be undone: a message may still offer it.
    expected: isFinished(tournament.status)
      ? []
      : expectEntries(
          change,
          entries.map(({ id }) => id),
        ),
    whenOffline: { ...change, answer },
    async send(key) {
      const { data, error } = await backendClient
        .rpc(procedure, { ...sent, p_key: key } as never)
        .abortSignal(AbortSignal.timeout(LONGEST_WAIT_MS))
      if (error) throw error
      return (data ?? true) as unknown as AnswerOf<Name>
    },
    done: (answer) => tellOutcome(context, deed, nameOf, answer),
  })
}
