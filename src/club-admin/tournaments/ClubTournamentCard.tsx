/*
 * Draws one tournament of the club's list: badges, date and places, fee and stack, and how full it
 * is. Everything is derived from the row on each drawing, and the card keeps no state; only the
 * running level comes from LiveLevel, which reads the tournament itself. The menu and the footer
 * buttons appear only for those who may change the tournament, and the footer goes once it is
 * finished.
 */
import { Badge, Progress } from '@mantine/core'
import { EyeOff, TriangleAlert } from 'lucide-react'
import type { CSSProperties } from 'react'
import { resolveTournamentBackground } from '@/tournament/record/backgrounds.ts'
import { ForgottenNote } from '@/tournament/record/ForgottenNote.tsx'
import { entryFee, freePlaces } from '@/tournament/record/fields.ts'
import { TOURNAMENT_FORMAT_LABELS } from '@/tournament/record/formats.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { isPlayed } from '@/tournament/record/play-order.ts'
import { isAhead, isFinished, isLive } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { formatStack } from '@/tournament/schedule/facts.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'
import type { ClubTournament } from '../queries.ts'
import { CardButtons } from './CardButtons.tsx'
import { CardMenu, type CardMenuProps } from './CardMenu.tsx'
import classes from './ClubTournamentCard.module.css'
import { LiveLevel } from './LiveLevel.tsx'

interface ClubTournamentCardProps extends CardMenuProps {
  /** Its place in the list: the first cards come in one after the other. */
  index: number
  /** Otherwise it only leads to the tournament. */
  canChange: boolean
}

/** Shorter than elsewhere: the format stands beside it. */
function cardWord({ status, is_published }: Pick<ClubTournament, 'status' | 'is_published'>) {
  // The status decides first, so a hidden tournament in registration still reads as registration.
  // Undefined gives the status badge no text of its own from here.
  if (status === 'registration') return 'Рег'
  if (status === 'paused') return 'ПАУЗА'
  return status === 'scheduled' && !is_published ? 'Черновик' : undefined
}

/**
 * In places: the warning badge shows for 1, 2 or 3 free ones, and not when none is left.
 */
const ALMOST_FULL = 3
/**
 * In percent of max_players; from here on the bar takes the danger colour.
 */
const NEARLY_FILLED = 90

/** One of the club's tournaments: how it stands, and what can happen to it next. */
export function ClubTournamentCard(props: ClubTournamentCardProps) {
  // The props are also kept whole, because CardMenu is given all of them.
  const { tournament, index, canChange, onManage } = props
  const { name, status, start_time, is_published, tournament_format, starting_chips, max_players } =
    tournament
  const registered = tournament.counts.entries
  const fee = entryFee(tournament)
  const isOn = isPlayed(tournament)
  const isDone = isFinished(status)
  const free = freePlaces(tournament, registered)
  // No limit, whether null or 0, gives 0 and avoids a division by zero. With 50 places, 44 entries
  // give 88 and keep the accent colour, 45 give 90 and turn it to danger, and 55 are held at 100.
  const fill = max_players ? Math.min(100, (registered / max_players) * 100) : 0

  // The index is capped at 12, so card 30 gets the same value as card 12 and a long list doesn't
  // raise it further. An undefined data-live leaves the attribute out altogether, which a false
  // would not. The bar needs a tournament still ahead, at least one entry and a limit to measure
  // against.
  return (
    <div
      className={classes.place}
      data-live={isOn || undefined}
      style={{ '--index': Math.min(index, 12) } as CSSProperties}
    >
      <Card
        title={name}
        caption={
          <div className={classes.badges}>
            <TournamentStatusBadge status={status}>{cardWord(tournament)}</TournamentStatusBadge>
            <Badge variant="default">{TOURNAMENT_FORMAT_LABELS[tournament_format ?? ''] ?? 'Фризаут'}</Badge>
            {!is_published && !isLive(status) && !isDone && (
              <Badge variant="default" leftSection={<EyeOff size={12} />}>
                Скрыт
              </Badge>
            )}
          </div>
        }
        actions={canChange && <CardMenu {...props} />}
        picture={resolveTournamentBackground(tournament.background_image_url)}
        onClick={onManage}
        footer={canChange && !isDone && <CardButtons tournament={tournament} onManage={onManage} />}
      >
        <div className={classes.facts}>
          <span>{formatShortDate(start_time)}</span>
          <span>{formatTime(start_time)}</span>
          <span>
            {registered}/{max_players || '∞'}
          </span>
        </div>
        <ForgottenNote tournament={tournament} />
        {isOn && <LiveLevel id={tournament.id} />}
        <Figures
          isPlain
          items={[
            ['Взнос', fee ? formatRubles(fee) : 'FREE'],
            ['Стек', formatStack(starting_chips)],
            ['RPS', formatRps(tournament.counts.rps_pool)],
          ]}
        />
        {isAhead(status) && registered > 0 && Boolean(max_players) && (
          <div className={classes.fill}>
            <Progress
              value={fill}
              color={fill < NEARLY_FILLED ? 'accent' : 'danger'}
              aria-label={`Занято ${registered} из ${max_players}`}
            />
            {free > 0 && free <= ALMOST_FULL && (
              <Badge
                variant="filled"
                color="danger"
                leftSection={<TriangleAlert size={12} />}
                title="Осталось мест"
              >
                {free}
              </Badge>
            )}
          </div>
        )}
      </Card>
    </div>
  )
}
