/*
 * Sums a tournament up in one pressable row: start, name, fee with field, and a badge for some
 * states. It has no way to enter of its own; a press anywhere the `Row` takes it just calls
 * `onClick`.
 */
import { useToday } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { formatRubles, formatTime } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { entryFee } from '../../record/fields.ts'
import { isLive } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { formatField } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { nameDay } from '../start-time.ts'
import classes from './TournamentRow.module.css'

interface TournamentRowProps {
  tournament: ListedTournament
  /** Opens the details. */
  onClick: () => void
}

/** A tournament where its club has been named, in a `RowList`. */
export function TournamentRow({ tournament, onClick }: TournamentRowProps) {
  const { i18n } = useTranslation()
  const today = useToday()
  const isPhone = useScreen('phone')
  const { name, status, start_time } = tournament
  const start = new Date(start_time)
  // The figure is chosen in order: a live status gets the badge without words passed in, open
  // registration gets a word that is shorter on a phone, and for other statuses the expression
  // ends as `false`, so no badge is made.
  return (
    <Row
      leading={
        <span className={classes.leading}>
          <b className="display">{formatTime(start)}</b>
          <small>{nameDay(start, i18n.language, today)}</small>
        </span>
      }
      title={name}
      caption={`${formatRubles(entryFee(tournament))} · ${formatField(tournament)}`}
      figure={
        (isLive(status) && <TournamentStatusBadge status={status} />) ||
        (status === 'registration' && (
          <TournamentStatusBadge status={status}>{isPhone ? 'Рег' : 'Открыта'}</TournamentStatusBadge>
        ))
      }
      onClick={onClick}
    />
  )
}
