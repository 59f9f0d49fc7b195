import { Badge } from '@mantine/core'
import { Check, History, X } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { formatDayTime } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import classes from './PushHistory.module.css'
import { type NotificationLogEntry, useNotificationLog } from './queries.ts'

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
            text="Здесь останется всё, что вы отправите игрокам вручную."
          />
        }
      >
        {(entries) => (
          <section className={classes.entries} aria-label="История отправок">
            <RowList rows={entries}>{(entry) => <Entry key={entry.id} {...entry} />}</RowList>
          </section>
        )}
      </QueryState>
    </Card>
  )
}

const Entry = ({ event, title, body, sent, failed, created_at }: NotificationLogEntry) => (
  <Row
    title={
      <span className={classes.title}>
        <span className={classes.line}>{title}</span>
        <Badge variant="light" color="gray" flex="none">
          {event === 'manual' ? 'Ручная' : event}
        </Badge>
      </span>
    }
    caption={
      <>
        <span className={classes.line}>{body}</span>
        <span>{formatDayTime(created_at)}</span>
      </>
    }
    figure={
      <span className={classes.counts}>
        {sent > 0 ? (
          <>
            <Check size={16} aria-label="Доставлено" /> {sent}
          </>
        ) : (
          'Никто не получил'
        )}
        {failed > 0 && (
          <>
            <X size={16} aria-label="Не доставлено" /> {failed}
          </>
        )}
      </span>
    }
  />
)
