/*
 * Puts a question between a director's press and the action on the server. A press calls
 * `withKnocker`, which either runs the action at once or stores a question in state and waits on a
 * promise; the dialog, or the effect that notices another director's change, settles it through
 * `answer`. An answer of null means that nothing is done. The functions are memoized and read the
 * latest tournament, entries and targets through a ref, so they see fresh data even after a long
 * wait.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { isFinished } from '../../record/statuses.ts'
import type { EntryActions } from '../actions.ts'
import { addsReentry, type EntryOperation, getGrant, isInPlay } from '../entries/entries.ts'
import { nameEntries } from '../entries/entry-names.ts'
import { type Entry, useBountyTargets } from '../queries.ts'
import { type EarlierExit, findEarlierExit } from './earlier-exits.ts'
import { type KnockoutAnswer, KnockoutDialog, type KnockoutQuestion } from './KnockoutDialog.tsx'
import { asksForKnocker, type Knocker, tellBounties } from './knockouts.ts'
import { atThisMoment, type Exit } from './leaving-actions.ts'

/**
 * One shared array, so that `targets` keeps its identity between renders while nothing has loaded.
 */
const NO_TARGETS: never[] = []

/**
 * Eliminations and re-entries that ask first who did it, when a bounty hangs on it. The panel shows
 * `dialog` anywhere; the functions stay the same.
 */
export function useKnockouts(
  tournament: Tables<'tournaments'>,
  entries: Entry[],
  actions: EntryActions,
  isClub: boolean,
) {
  const { data: targets = NO_TARGETS } = useBountyTargets(tournament.id)
  const [question, setQuestion] = useState<KnockoutQuestion | null>(null)
  const current = useRef({ tournament, entries, targets })
  // Renewed on every render: the memoized functions below would otherwise go on using the values
  // of the render that created them.
  current.current = { tournament, entries, targets }
  const asked = question && entries.find(({ id }) => id === question.entry.id)
  /** Another director has put him out, or ended the tournament. */
  const isSettled = isFinished(tournament.status) || asked?.status !== question?.entry.status
  // Closes the question as a cancel, so the waiting promise resolves with null and no second
  // elimination is sent. An entry that has left the list counts as settled too, since its status
  // is then undefined.
  useEffect(() => {
    if (!question || !isSettled) return
    question.answer(null)
    toast.info('Другой директор успел раньше', question.entry.player?.name)
  }, [isSettled, question])

  const asking = useMemo(() => {
    // The promise stays pending until `answer` is called, so each way of closing the dialog has to
    // go through it; clearing `question` alone would leave the caller waiting. A second call does
    // no harm, as a promise resolves only once.
    const ask = (about: Omit<KnockoutQuestion, 'answer'>) =>
      new Promise<KnockoutAnswer | null>((resolve) => {
        const answer = (answer: KnockoutAnswer | null) => {
          setQuestion(null)
          resolve(answer)
        }
        setQuestion({ ...about, answer })
      })

    async function withKnocker<T>(
      entry: Entry,
      earlier: EarlierExit<Entry> | undefined,
      isReentry: boolean,
      action: (knocker?: Knocker, exit?: Exit) => Promise<T | undefined>,
    ): Promise<T | undefined> {
      // Taken before the wait: the exit counts from the press, not from the moment the director
      // has found the name.
      const pressedAt = atThisMoment()
      const seen = current.current
      const asksKnocker = asksForKnocker(seen.tournament, seen.entries, entry, seen.targets)
      if (!asksKnocker && !earlier) return action()
      // A copy from the time of the press, so that somebody who goes out while the dialog is open
      // can still be named.
      const present = new Set(seen.entries.filter(isInPlay).map(({ id }) => id))
      const answer = await ask({ entry, earlier, asksKnocker, isReentry, pressedAt, present })
      if (!answer) return undefined
      const exit = { goneAt: answer.goneAt, pressedAt }
      const { knocker } = answer
      // Reached when only the time was in question. The exit still carries the chosen `goneAt`.
      if (!knocker) return action(undefined, exit)
      // A price may have changed while he was asked.
      const { tournament, entries, targets } = current.current
      const nameOf = nameEntries(entries, tournament.players_per_table)
      const note = tellBounties(tournament, knocker, entry, targets, nameOf)
      return action({ id: knocker.player_id, note }, exit)
    }

    // Only an operation that adds a re-entry can raise the question. No earlier exit is passed, so
    // the dialog offers no choice of place here.
    const change = (entry: Entry, operation: EntryOperation) =>
      addsReentry(entry, operation)
        ? withKnocker(entry, undefined, true, (knocker) => actions.change(entry, operation, knocker))
        : actions.change(entry, operation)

    return {
      /** Gives the place. */
      eliminate: (entry: Entry) =>
        withKnocker(
          entry,
          findEarlierExit(current.current.entries, entry, backendNow()),
          false,
          (knocker, exit) => actions.eliminateRegistration(entry, knocker, exit),
        ),

      change,

      /** Grants everything that these players ask for, in one go as far as nobody must be named. */
      async confirmRequests(entries: Entry[]) {
        const { tournament, entries: field, targets } = current.current
        const mustAsk = (entry: Entry) =>
          addsReentry(entry, 'confirmRequests') && asksForKnocker(tournament, field, entry, targets)
        // Both this split and the one in the loop use the data read above, so nobody is skipped or
        // granted twice after `changeMany` has altered the field.
        const plain = entries.filter((entry) => !mustAsk(entry))
        const isMany = plain.length > 1
        if (isMany) await actions.changeMany(plain, 'confirmRequests')
        // One after another, because there is room for a single question and a second one would
        // replace the first. Of five requests with two to be asked about, three go together and
        // then two dialogs follow; with a single plain one, all are walked through in their given
        // order.
        for (const entry of isMany ? entries.filter(mustAsk) : entries) await change(entry, getGrant(entry))
      },
    }
  }, [actions])

  const dialog = (
    <KnockoutDialog
      tournament={tournament}
      entries={entries}
      targets={targets}
      question={question}
      isClub={isClub}
    />
  )
  return { ...asking, dialog }
}
