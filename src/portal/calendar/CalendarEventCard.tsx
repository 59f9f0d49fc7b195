/*
 * Draws one tournament as a row with its time, day, club, status, fee and field size. The status
 * decides where the row leads: a finished one goes to the results tab with its name as the search,
 * any other to its details by id. For the latter `onOpen` calls the address hook, while `to` still
 * holds a full link. Without a club, the logo, the club link and the colour are left out.
 */
import { Users } from 'lucide-react'
import type { CSSProperties } from 'react'
import { Link } from 'react-router'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useToday } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { isOver } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import {
  TOURNAMENT_PARAMETER,
  useTournamentInAddress,
} from '@/tournament/schedule/details/tournament-address.ts'
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { formatNumber, formatRubles, formatTime } from '@/ui/text/format.ts'
import { isColour } from '@/ui/theme/colour.ts'
import classes from './CalendarEventCard.module.css'
import type { CalendarClub, CalendarEvent } from './queries.ts'

interface CalendarEventCardProps {
  event: CalendarEvent
  /**
   * Undefined when the event has no club or the clubs haven't been read yet, so the row must stand
   * without it.
   */
  club: CalendarClub | undefined
}

/**
 * Short labels that replace the badge's text in this narrow row. A status that isn't listed, such
 * as a finished one, gives undefined, and the badge gets no text from here.
 */
const STATES: Record<string, string> = {
  running: 'Идёт',
  registration: 'Рег.',
  scheduled: 'Скоро',
  upcoming: 'Скоро',
}

/** When, where and for how much. A press opens the details or, once it is over, leads to the results; the club's name leads to the club. */
export function CalendarEventCard({ event, club }: CalendarEventCardProps) {
  const { i18n } = useTranslation()
  const today = useToday()
  // `max_players` may be missing: 12 entries with a limit of 50 read "12 / 50", and without a
  // limit just "12". The pool is shown only above zero.
  const { id, name, status, entries, max_players, rps_pool } = event
  // Opens by the same id that the link carries, so a press and a copied link name the same
  // tournament.
  const details = useTournamentInAddress()
  // Both the time and the day's name come from this one moment, in the viewer's own time zone.
  const start = new Date(event.start_time)
  // Undefined without a club and for a value that `isColour` turns down, so nothing unchecked gets
  // into the style.
  const colour = isColour(club?.primary_color) ? club?.primary_color : undefined
  return (
    <Row
      {...(isOver(status)
        ? { to: `/tournaments?${new URLSearchParams({ tab: 'results', q: name })}` }
        : { to: `/tournaments?${TOURNAMENT_PARAMETER}=${id}`, onOpen: () => details.open(id) })}
      leading={
        <div className={classes.when} style={{ '--colour': colour } as CSSProperties}>
          <b>{formatTime(start)}</b>
          <span>{nameDay(start, i18n.language, today)}</span>
        </div>
      }
      title={name}
      caption={
        <>
          <div className={classes.line}>
            {club && <ClubLogo club={club} size={18} />}
            {club && (
              <Link className={classes.club} to={`/club/${club.id}`}>
                {club.name}
              </Link>
            )}
            <TournamentStatusBadge status={status} size="sm">
              {STATES[status]}
            </TournamentStatusBadge>
          </div>
          <span>{formatRubles(entryFee(event))}</span>
          <span className={classes.field}>
            <Users size={14} aria-label="Игроки" /> {formatNumber(entries)}
            {max_players ? ` / ${formatNumber(max_players)}` : ''}
          </span>
          {rps_pool > 0 && <span>⚡ {formatRps(rps_pool)}</span>}
        </>
      }
    />
  )
}
