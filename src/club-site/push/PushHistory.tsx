/*
 * Lists the club's latest log entries with their delivery counts and offers to send an undelivered
 * one again. The query supplies them newest first, and the test for an unsent entry relies on that
 * order. Sending again goes through the same sendManualPush as the manual form and then reloads
 * the list, where the new attempt stands as an entry of its own.
 */
import { Badge, Button } from '@mantine/core'
import { Check, History, X } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDayTime } from '@/ui/text/format.ts'
import { sendManualPush, tellOutcome } from './actions.ts'
import { PLAYER_PUSH_EVENTS } from './events.ts'
import classes from './PushHistory.module.css'
import { type NotificationLogEntry, notificationLogKey, useNotificationLog } from './queries.ts'

export function PushHistory({ clubId }: { clubId: string }) {
  return (
    <Card title="История отправок">
      <QueryState
        query={useNotificationLog(clubId)}
        waiting={<WaitingRows count={3} />}
        empty={
          <EmptyState
            icon={History}
            title="Нет отправленных уведомлений"
            text="Здесь останется всё, что вы отправите игрокам вручную, и то, что до них не дошло."
          />
        }
      >
        {(entries) => (
          <section className={classes.entries} aria-label="История отправок">
            <RowList rows={entries}>
              {(entry) => (
                <Entry key={entry.id} clubId={clubId} entry={entry} isUnsent={isUnsent(entry, entries)} />
              )}
            </RowList>
          </section>
        )}
      </QueryState>
    </Card>
  )
}

/** It reached nobody, and has not been sent again since: the newest stand first. */
const isUnsent = (
  { id, title, body, sent, failed, waiting }: NotificationLogEntry,
  entries: NotificationLogEntry[],
) =>
  !sent &&
  !waiting &&
  failed > 0 &&
  entries.find((other) => other.title === title && other.body === body)?.id === id

interface EntryProps {
  clubId: string
  entry: NotificationLogEntry
  /**
   * Decides on the button for sending again. Of two entries with equal title and body, both with
   * sent 0 and failed 3, only the upper, newer one gets it.
   */
  isUnsent: boolean
}

function Entry({ clubId, entry, isUnsent }: EntryProps) {
  // The query counts waiting pushes as failed once an entry is 15 minutes old: sent 0, failed 1,
  // waiting 2 becomes failed 3, waiting 0, and the button appears. With all three at 0 the row
  // says that nobody got it, but offers no button, as nothing failed.
  const { event, title, body, sent, failed, waiting, created_at } = entry
  // Goes to all members who are active now, not to the recipients of the old entry, and is logged
  // as 'manual' even if the entry came from an automatic event.
  const [send, isSending] = useWrite(() => sendManualPush(clubId, { title, body }), {
    done: tellOutcome,
    reloads: [notificationLogKey(clubId)],
  })
  // An event that is not in the list shows its raw key. 'manual' is not listed either and gets its
  // own label in the badge.
  const kind = PLAYER_PUSH_EVENTS.find(({ key }) => key === event)?.label ?? event
  return (
    <Row
      title={
        <span className={classes.title}>
          <span className={classes.line}>{title}</span>
          <Badge color="gray" flex="none">
            {event === 'manual' ? 'Ручная' : kind}
          </Badge>
        </span>
      }
      caption={
        <>
          <span className={classes.line}>{body}</span>
          <span>{formatDayTime(created_at)}</span>
        </>
      }
      actions={
        isUnsent && (
          <Button variant="default" loading={isSending} onClick={send}>
            Отправить ещё раз
          </Button>
        )
      }
      hasLongActions
      figure={
        <span className={classes.counts}>
          {sent > 0 ? (
            <>
              <Check size={16} aria-label="Доставлено" /> {sent}
            </>
          ) : (
            !waiting && 'Никто не получил'
          )}
          {waiting > 0 && <span>Отправляется: {waiting}</span>}
          {failed > 0 && (
            <>
              <X size={16} aria-label="Не доставлено" /> {failed}
            </>
          )}
        </span>
      }
    />
  )
}
