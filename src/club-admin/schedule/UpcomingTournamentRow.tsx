/*
 * Shows one upcoming tournament as a row: date, name, start and fee, taken places, and the days
 * left. The calculations come from schedule.ts, and the row turns them into words and colours.
 */
import { Badge, Progress } from '@mantine/core'
import { useToday } from '@/core/device/use-now.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { formatCode } from '@/tournament/record/formats.ts'
import { TOURNAMENT_STATUS_DOT_COLORS } from '@/tournament/record/statuses.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { type DatedTournament, daysUntil, fillOf, formatFeeShort, isHot } from './schedule.ts'
import classes from './UpcomingTournamentRow.module.css'

/**
 * Indexed by the number of days left, so the order matters: 0 is today, 1 is tomorrow. Later days
 * find no entry and fall back to a short count: 2 gives «2д» in the warning colour, 5 gives «5д»
 * in gray.
 */
const NAMED_DAYS = [
  { name: 'Сегодня', color: 'live' },
  { name: 'Завтра', color: 'warning' },
]

export function UpcomingTournamentRow({ tournament }: { tournament: DatedTournament }) {
  const { name, status, start, tournament_format, max_players, counts } = tournament
  const days = daysUntil(start.toDate(), new Date(useToday()))
  // Null without a limit of places, which hides the bar. Zero is a real value: a limited
  // tournament with no entries still gets an empty bar.
  const fill = fillOf(tournament)
  // Both the HOT badge and the bar's danger colour follow from this, so they appear together.
  const hot = isHot(tournament)
  const facts = [
    start.format('HH:mm'),
    `${formatFeeShort(entryFee(tournament))}₽`,
    tournament_format && formatCode(tournament_format).toUpperCase(),
  ]
  return (
    <Row
      leading={
        <div className={classes.date} style={{ borderColor: TOURNAMENT_STATUS_DOT_COLORS[status] }}>
          <strong className="display">{start.date()}</strong>
          <small>{start.format('MMM')}</small>
        </div>
      }
      title={
        <>
          {name}{' '}
          {hot && (
            <Badge variant="filled" color="danger" size="sm">
              HOT
            </Badge>
          )}
        </>
      }
      caption={<FactLine facts={facts} />}
      figure={
        <div className={classes.fill}>
          {counts.entries}
          {max_players ? `/${max_players}` : ''}
          {fill !== null && <Progress value={fill} color={hot ? 'danger' : 'accent'} size="sm" aria-hidden />}
        </div>
      }
      actions={
        <Badge
          color={NAMED_DAYS[days]?.color ?? (days === 2 ? 'warning' : 'gray')}
          size="lg"
          tt="none"
          miw="4.5rem"
        >
          {NAMED_DAYS[days]?.name ?? `${days}д`}
        </Badge>
      }
    />
  )
}
