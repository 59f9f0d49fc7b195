/*
 * Shows the waiting queue of a tournament and lets staff accept or remove a player. The query
 * feeds the list, which passes each row its entry, and each row owns its two writes. Either write
 * can be taken back through an offer in its success message, which returns the player to the
 * queue. A player who has been notified also gets a countdown that redraws itself every second.
 */
import { ActionIcon, Badge, Button, Stack } from '@mantine/core'
import { useForceUpdate, useInterval } from '@mantine/hooks'
import { Check, Hourglass, X } from 'lucide-react'
import { useId } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { offerAgain } from '@/core/writing/use-offer-back.ts'
import { useWrite, useWriter } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { NameApart } from '@/player/search/NameApart.tsx'
import { useApart } from '@/player/search/use-apart.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { useLingering } from '@/ui/lists/use-lingering.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime, formatDuration } from '@/ui/text/format.ts'
import { useQueue } from '../queries.ts'
import { type TournamentQueueEntry, tournamentQueue } from '../queue.ts'
import { sendBeyondLimit } from '../register/beyond-limit.ts'
import { TAKE_BACK, TAKING_BACK_FAILED } from '../telling.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** Who waits for a place, and whom one is offered right now. */
export function QueuedPlayers({ panel: { tournament } }: { panel: EntryPanel }) {
  const queue = useQueue(tournament.id)
  return (
    <QueryState query={queue}>{(entries) => <Queue entries={entries} tournament={tournament} />}</QueryState>
  )
}

interface QueueProps {
  entries: TournamentQueueEntry[]
  tournament: EntryPanel['tournament']
}

function Queue({ entries, tournament }: QueueProps) {
  // The rows drawn and the current entries are kept apart: a row whose id is in the second value
  // is marked as having left. The third value is the ref for the element around the list.
  const [shown, left, list] = useLingering(entries)
  const apart = useApart(
    tournament.clan_id,
    entries.map(({ player }) => player),
  )
  // Tests the drawn rows rather than the current entries, so the empty state waits until the last
  // departing row is gone.
  if (!shown.length)
    return (
      <EmptyState
        icon={Hourglass}
        title="Очередь пуста"
        text="Игроки смогут встать в очередь, когда все места будут заняты"
      />
    )
  // The heading counts current entries, so a row on its way out is not included. The caption
  // promises automatic offers when the tournament is both published and open for registration;
  // otherwise the choice is left to staff.
  return (
    <Stack gap="md">
      <SectionHeading
        level={3}
        title={`В очереди: ${entries.length}`}
        caption={
          tournament.is_published && tournament.registration_open
            ? 'Свободное место предлагается следующему само, на три минуты'
            : 'Регистрация закрыта: кого принять, решаете вы'
        }
      />
      <div ref={list}>
        <RowList rows={shown}>
          {(entry) => (
            <QueueEntryRow
              key={entry.id}
              entry={entry}
              apart={apart.get(entry.player_id)}
              hasLeft={left.has(entry.id)}
              tournament={tournament}
            />
          )}
        </RowList>
      </div>
    </Stack>
  )
}

interface QueueEntryRowProps {
  entry: TournamentQueueEntry
  tournament: EntryPanel['tournament']
  /** What tells him from somebody else of his name. */
  apart: string | undefined
  hasLeft: boolean
}

function QueueEntryRow({ entry, tournament, apart, hasLeft }: QueueEntryRowProps) {
  const { id, place, player, notified_at, created_at } = entry
  // The fallback name is used in the row, the button's label and the messages alike.
  const name = player?.name ?? 'Неизвестный'
  const write = useWriter()
  // Builds the undo offer for both writes. Its argument is the number of places added beyond the
  // limit; removal adds none and relies on the default of 0.
  const offer = (morePlaces = 0) =>
    offerAgain(TAKE_BACK, write, {
      // The number is negated to reverse the enlargement: if accepting added 2 places, undoing it
      // passes -2.
      send: () => tournamentQueue.returnToQueue(tournament.id, player.id, -morePlaces),
      done: ['Снова в очереди', name],
      failed: `${TAKING_BACK_FAILED}: ${name}`,
    })
  // The callback receives the number of extra places from the helper around it and passes it on
  // with the entry's id, so accepting can go beyond the limit.
  const [accept, isAccepting] = useWrite(
    () =>
      sendBeyondLimit({ tournamentId: tournament.id, names: [name] }, (morePlaces) =>
        tournamentQueue.acceptFromQueue(id, morePlaces),
      ),
    {
      isUndoable: true,
      // The middle element is an empty description: the title says it all, and the undo offer has
      // to stay in third position. The places come from the result, since they are not known
      // before the write finishes.
      done: ({ morePlaces }) => [`✅ ${name} переведён в регистрацию`, '', offer(morePlaces)],
      failed: `Не удалось принять из очереди: ${name}`,
    },
  )
  const [remove, isRemoving] = useWrite(() => tournamentQueue.removeFromQueue(id), {
    isUndoable: true,
    done: ['Удалён из очереди', name, offer()],
    failed: `Не удалось удалить из очереди: ${name}`,
  })
  const nameId = useId()
  return (
    <Row
      hasLeft={hasLeft}
      hasLongActions
      leading={
        <>
          <Badge size="lg" variant="default">
            {place}
          </Badge>
          <PlayerAvatar player={player} drawn />
        </>
      }
      titleId={nameId}
      title={<NameApart name={name} apart={apart} />}
      caption={formatDateTime(created_at)}
      figure={notified_at && <TimeToAnswer since={notified_at} />}
      actions={
        <>
          <Button
            variant="light"
            color="live"
            leftSection={<Check size={18} aria-hidden />}
            aria-describedby={nameId}
            loading={isAccepting}
            onClick={accept}
          >
            Принять
          </Button>
          <ActionIcon aria-label={`Убрать ${name} из очереди`} loading={isRemoving} onClick={remove}>
            <X size={18} />
          </ActionIcon>
        </>
      }
    />
  )
}

/** How long a place is still held for the player who was offered it. */
function TimeToAnswer({ since }: { since: string }) {
  // Nothing in the props changes as time passes, so a forced render each second moves the
  // countdown. Starting it automatically spares a separate effect.
  useInterval(useForceUpdate(), 1000, { autoInvoke: true })
  // Measured against the backend's time, since the moment of notification is stored there and a
  // device's clock may differ. A null result counts as 0.
  const left = tournamentQueue.getNotificationTimeRemaining(since, backendNow()) ?? 0
  // The remainder is in milliseconds, so 95000 is formatted as 95 seconds. At 0 the badge says the
  // time has run out.
  return (
    <Badge size="lg" color="warning">
      {left ? `⏳ ${formatDuration(left / 1000)}` : 'Истекло'}
    </Badge>
  )
}
