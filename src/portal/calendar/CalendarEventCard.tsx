import { Users } from 'lucide-react'
import type { CSSProperties } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useTranslation } from '@/core/texts/texts.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { TOURNAMENT_PARAMETER } from '@/tournament/schedule/tournament-address.ts'
import { isColour } from '@/ui/colour.ts'
import { formatNumber, formatRubles, formatTime } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import classes from './CalendarEventCard.module.css'
import type { CalendarClub, CalendarEvent } from './queries.ts'

interface CalendarEventCardProps {
  event: CalendarEvent
  club: CalendarClub | undefined
}

/** The club's page opens at this tournament, as long as it is still to be played. */
function addressOf({ id, clan_id, status }: CalendarEvent) {
  const asked = `tab=tournaments&${TOURNAMENT_PARAMETER}=${id}`
  if (!clan_id) return `/tournaments?${TOURNAMENT_PARAMETER}=${id}`
  return `/club/${clan_id}${isOver(status) ? '' : `?${asked}`}`
}

/** When, where and for how much; a press leads to the club. */
export function CalendarEventCard({ event, club }: CalendarEventCardProps) {
  const { i18n } = useTranslation()
  const { name, status, entries, max_players, rps_pool } = event
  const start = new Date(event.start_time)
  const colour = isColour(club?.primary_color) ? club?.primary_color : undefined
  return (
    <Row
      to={addressOf(event)}
      leading={
        <div className={classes.when} style={{ '--colour': colour } as CSSProperties}>
          <b>{formatTime(start)}</b>
          <span>{nameDay(start, i18n.language)}</span>
        </div>
      }
      title={name}
      caption={
        <>
          <span className={classes.line}>
            {club && <ClubLogo club={club} size={18} />}
            {club && <span className={classes.club}>{club.name}</span>}
            <TournamentStatusBadge status={status} size="sm" />
          </span>
          <span className={classes.line}>
            <span>{formatRubles(entryFee(event))}</span>
            <span>
              <Users size={14} aria-label="Игроки" /> {formatNumber(entries)}
              {max_players ? ` / ${formatNumber(max_players)}` : ''}
            </span>
            {rps_pool > 0 && <span>⚡ {formatRps(rps_pool)}</span>}
          </span>
        </>
      }
    />
  )
}
