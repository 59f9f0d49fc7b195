import { ActionIcon, Badge, Button, Stack } from '@mantine/core'
import { useForceUpdate, useInterval } from '@mantine/hooks'
import { Check, Hourglass, X } from 'lucide-react'
import { backendNow } from '@/core/backend-time.ts'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { formatDateTime, formatDuration } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { useQueue } from '../queries.ts'
import { type TournamentQueueEntry, tournamentQueue } from '../queue.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** Who waits for a place, and whom one is offered right now. */
export function QueuedPlayers({ panel: { tournament } }: { panel: EntryPanel }) {
  const queue = useQueue(tournament.id)
  return (
    <QueryState query={queue}>
      {(entries) =>
        entries.length ? (
          <Stack gap="md">
            <SectionHeading
              level={3}
              title={`В очереди: ${entries.length}`}
              caption="Свободное место предлагается следующему само, на три минуты"
            />
            <RowList rows={entries}>{(entry) => <QueueEntryRow key={entry.id} entry={entry} />}</RowList>
          </Stack>
        ) : (
          <EmptyState
            icon={Hourglass}
            title="Очередь пуста"
            text="Игроки смогут встать в очередь, когда все места будут заняты"
          />
        )
      }
    </QueryState>
  )
}

function QueueEntryRow({ entry }: { entry: TournamentQueueEntry }) {
  const { id, position, player, notified_at, created_at } = entry
  const name = player?.name ?? 'Неизвестный'
  const [accept, isAccepting] = useWrite(() => tournamentQueue.acceptFromQueue(id).then(() => true), {
    done: `✅ ${name} переведён в регистрацию`,
    failed: 'Не удалось принять из очереди',
  })
  const [remove, isRemoving] = useWrite(() => tournamentQueue.removeFromQueue(id), {
    done: 'Удалён из очереди',
    failed: 'Не удалось удалить из очереди',
  })
  return (
    <Row
      leading={
        <>
          <PlaceBadge place={position} />
          <PlayerAvatar player={player} />
        </>
      }
      title={name}
      caption={formatDateTime(created_at)}
      figure={notified_at && <TimeToAnswer since={notified_at} />}
      actions={
        <>
          <Button
            variant="light"
            color="live"
            leftSection={<Check size={18} aria-hidden />}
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

/** He is offered a place until then. */
function TimeToAnswer({ since }: { since: string }) {
  useInterval(useForceUpdate(), 1000, { autoInvoke: true })
  const left = tournamentQueue.getNotificationTimeRemaining(since, backendNow()) ?? 0
  return (
    <Badge size="lg" color="warning" variant="light">
      {left ? `⏳ ${formatDuration(left / 1000)}` : 'Истекло'}
    </Badge>
  )
}
