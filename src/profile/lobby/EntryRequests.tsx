/*
 * Draws the buttons for what a player may request, and below them the answers and whatever still
 * waits. listRequests decides from the tournament, the entry and the seating which buttons exist,
 * and a press goes through useEntryRequests, which writes to the entry. Waiting requests and
 * answers are read from that same entry, so they can show even when no button is left.
 */
import { Button } from '@mantine/core'
import { Check, Hourglass, X } from 'lucide-react'
import { describeWindows } from '@/tournament/record/entry-windows.ts'
import type { Tournament } from '@/tournament/record/queries.ts'
import { isLive } from '@/tournament/record/statuses.ts'
import { formatTime } from '@/ui/text/format.ts'
import { useEntryRequests } from './actions.ts'
import classes from './EntryRequests.module.css'
import { type OwnEntry, useOthersSeated } from './queries.ts'
import { describePending, listAnswers, listRequests } from './requests.ts'

interface EntryRequestsProps {
  entry: OwnEntry
  tournament: Tournament
}

/** What the player can ask the director for, and what became of it. */
export function EntryRequests({ entry, tournament }: EntryRequestsProps) {
  const ask = useEntryRequests(entry, tournament)
  // Also false while the field is still being read, so the offer can change when the counts
  // arrive.
  const areOthersSeated = useOthersSeated(tournament.id)
  // Empty unless the tournament is live, which removes the buttons and the text about the windows
  // together.
  const requests = isLive(tournament.status) ? listRequests(tournament, entry, areOthersSeated) : []
  return (
    <section className={classes.section}>
      {requests.length > 0 && (
        <div className={classes.buttons}>
          {requests.map(({ request, label, note, isPending, isEnabled }) => (
            <Button
              key={request}
              size="lg"
              variant={request === 'reentry' ? 'filled' : 'default'}
              disabled={!isEnabled}
              onClick={() => ask(request)}
            >
              <span className={classes.label}>
                {isPending ? 'Ожидание...' : label}
                {note && <small>{note}</small>}
              </span>
            </Button>
          ))}
        </div>
      )}
      <RequestState entry={entry} tournament={tournament} />
      {requests.length > 0 && <p className={classes.windows}>{describeWindows(tournament)}</p>}
    </section>
  )
}

/** Below the buttons, so that none of them moves away from under a finger. */
function RequestState({ entry, tournament }: EntryRequestsProps) {
  // An empty string when nothing waits, which leaves the hourglass line out.
  const pending = describePending(entry)
  // The entry has one answered_at, so two answers show the same time.
  const answers = listAnswers(tournament, entry)
  return (
    <div className={classes.states} role="status">
      {answers.map(({ label, isGranted }) => (
        <p key={label} data-tone={isGranted ? 'live' : 'danger'}>
          {isGranted ? <Check size={20} aria-hidden /> : <X size={20} aria-hidden />}
          <strong>
            {label} {isGranted ? 'подтверждён' : 'отклонён'}
          </strong>
          <span>{formatTime(entry.answered_at)}</span>
        </p>
      ))}
      {pending && (
        <p data-tone="warning">
          <Hourglass size={20} aria-hidden />
          <span>
            <strong>Ожидание подтверждения</strong>
            <br />
            {pending}
          </span>
        </p>
      )}
    </div>
  )
}
