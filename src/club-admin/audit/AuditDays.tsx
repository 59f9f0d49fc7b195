/*
 * Groups audit entries by date and draws each group as a section with a count and rows that
 * unfold. The id of the unfolded row is kept above the groups, so opening one closes the one
 * before it, even under another date. A row takes its label and colour from the entry's category,
 * and the small icon on its mark from the action.
 */
import { Badge } from '@mantine/core'
import dayjs from 'dayjs'
import { Calendar, Eye } from 'lucide-react'
import { useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { formatAgo, formatSigned } from '@/ui/text/format.ts'
import classes from './AuditDays.module.css'
import { type AuditEntry, groupByDate } from './audit-log.ts'
import { AUDIT_ACTION_ICONS, AUDIT_CATEGORIES } from './categories.ts'

/** The entries under their dates; a press on one tells more of it. */
export function AuditDays({ entries }: { entries: AuditEntry[] }) {
  // An id and not a position, so the same row stays open when newer entries come in above it. Null
  // means that none is open.
  const [expanded, setExpanded] = useState<string | null>(null)
  // The badge counts the entries that were passed in. The log is cut at a limit, so the oldest day
  // shown may have had more.
  return groupByDate(entries).map(([date, happened]) => (
    <section key={date}>
      <h2 className={classes.date}>
        <Calendar size={16} aria-hidden /> {date}
        <Badge variant="default">{happened.length}</Badge>
      </h2>
      <RowList rows={happened}>
        {(entry) => (
          <AuditRow
            key={entry.id}
            entry={entry}
            isExpanded={entry.id === expanded}
            onToggle={() => setExpanded(entry.id === expanded ? null : entry.id)}
          />
        )}
      </RowList>
    </section>
  ))
}

interface AuditRowProps {
  entry: AuditEntry
  isExpanded: boolean
  onToggle: () => void
}

function AuditRow({ entry, isExpanded, onToggle }: AuditRowProps) {
  const { happened_at, description, actor, meta } = entry
  const category = AUDIT_CATEGORIES[entry.category]
  // Shown in the device's zone, as are the dates that `groupByDate` makes, so a row's time agrees
  // with the heading above it.
  const happenedAt = dayjs(happened_at)
  // Pairs of a name and a value. The names are also the keys of the rendered rows, so they must
  // differ from each other; the raw data is added only when the entry has some.
  const details = [
    ['Категория', category.label],
    ['Инициатор', actor],
    ['Время', happenedAt.format('DD.MM.YYYY HH:mm:ss')],
    ...(meta ? [['Данные', JSON.stringify(meta)]] : []),
  ]
  return (
    <Row
      leading={<Mark entry={entry} />}
      title={description}
      caption={
        <>
          <span>
            {happenedAt.format('HH:mm:ss')} · {formatAgo(happened_at)}
          </span>
          <span style={{ color: category.color }}>{category.label}</span>
          {meta && (
            <b className={classes.change} data-up={meta.elo_change > 0 || undefined}>
              {formatSigned(meta.elo_change)} ELO
            </b>
          )}
          {isExpanded && (
            <dl className={classes.details}>
              {details.map(([name, value]) => (
                <div key={name}>
                  <dt>{name}:</dt>
                  <dd>{value}</dd>
                </div>
              ))}
            </dl>
          )}
        </>
      }
      figure={<Eye className={classes.eye} data-open={isExpanded || undefined} size={18} aria-hidden />}
      onClick={onToggle}
      isSelected={isExpanded}
    />
  )
}

/** Who it was about, or what kind of event it was, with what was done on its corner. */
function Mark({ entry: { player, category, action } }: { entry: AuditEntry }) {
  // The capital letter matters: JSX would take a lower-case `icon` for an HTML tag, not for the
  // component in the variable.
  const { icon: Icon, color } = AUDIT_CATEGORIES[category]
  const Action = AUDIT_ACTION_ICONS[action]
  return (
    <span className={classes.mark} style={{ '--tone': color } as object}>
      {player?.avatar_url ? (
        <PlayerAvatar player={player} />
      ) : (
        <span className={classes.icon}>
          <Icon size={20} aria-hidden />
        </span>
      )}
      <Action className={classes.action} size={16} aria-hidden />
    </span>
  )
}
