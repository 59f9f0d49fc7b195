import { Accordion, Badge, Button, Text } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { formatDayOfYear, formatNumber, formatRubles } from '@/ui/format.ts'
import { formatName } from '../../record/formats.ts'
import { FinishedLines } from './FinishedLines.tsx'
import classes from './FinishedTournaments.module.css'
import type { FinishedTournament } from './queries.ts'

interface FinishedTournamentsProps {
  tournaments: readonly FinishedTournament[]
  /** On a club's own page everybody knows whose tournaments they are. */
  hidesClub?: boolean
  onPlayerClick: (id: string) => void
  /** There are more than these. */
  onMore?: () => void
  isReading?: boolean
}

/** Evenings that are over: pressed, one tells how it was played out. */
export function FinishedTournaments(props: FinishedTournamentsProps) {
  const { tournaments, hidesClub, onPlayerClick, onMore, isReading } = props
  return (
    <>
      <Accordion variant="separated" className={classes.list}>
        {tournaments.map((tournament) => (
          <Accordion.Item key={tournament.id} value={tournament.id ?? ''}>
            <Accordion.Control>
              <Summary tournament={tournament} hidesClub={hidesClub} />
            </Accordion.Control>
            <Accordion.Panel>
              <FinishedLines tournamentId={tournament.id ?? ''} onPlayerClick={onPlayerClick} />
            </Accordion.Panel>
          </Accordion.Item>
        ))}
      </Accordion>
      {onMore && (
        <Button variant="default" loading={isReading} onClick={onMore}>
          Показать ещё
        </Button>
      )}
    </>
  )
}

interface SummaryProps {
  tournament: FinishedTournament
  hidesClub?: boolean
}

function Summary({ tournament, hidesClub }: SummaryProps) {
  const { name, start_time, tournament_format, participation_fee: fee, players } = tournament
  const { club_name, club_logo } = tournament
  const { winner_id, winner_name, winner_avatar } = tournament
  const facts = [
    !hidesClub && club_name,
    formatDayOfYear(start_time),
    `${formatNumber(players)} игр.`,
    hidesClub && fee ? formatRubles(fee) : null,
  ]
  return (
    <span className={classes.summary}>
      {!hidesClub && <ClubLogo club={{ name: club_name ?? '♠', logo_url: club_logo }} />}
      <span className={classes.told}>
        <span>
          <b>{name}</b> <Badge variant="default">{formatName(tournament_format)}</Badge>
          <Text component="span" size="sm" c="dimmed" display="block">
            {facts.filter(Boolean).join(' · ')}
          </Text>
        </span>
        <span className={classes.outcome}>
          {winner_id && (
            <span className={classes.winner}>
              🥇{' '}
              <PlayerAvatar
                player={{ id: winner_id, name: winner_name ?? '', avatar_url: winner_avatar }}
                size={28}
                letter
              />
              {winner_name}
            </span>
          )}
          {!hidesClub && (
            <span className={classes.prize}>
              <b>{formatRubles((fee ?? 0) * (players ?? 0))}</b>
              <Text component="span" size="sm" c="dimmed" display="block">
                призовой фонд
              </Text>
            </span>
          )}
        </span>
      </span>
    </span>
  )
}
