/*
 * Lists finished tournaments as an accordion, with a summary on each closed item. Opening an item
 * mounts FinishedLines, which then starts its own query for that tournament. Whether the club is
 * hidden decides what a summary tells: with the club it shows logo, club name and prize fund,
 * without it the entry fee instead. The list itself is handed in, and further pages are asked for
 * through a callback.
 */
import { Accordion, Badge, Button, Text } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { counted, formatDayOfYear, formatNumber, formatRubles, PLAYERS } from '@/ui/text/format.ts'
import { formatName } from '../../record/formats.ts'
import { FinishedLines } from './FinishedLines.tsx'
import classes from './FinishedTournaments.module.css'
import type { FinishedTournament } from './queries.ts'

interface FinishedTournamentsProps {
  tournaments: readonly FinishedTournament[]
  /** On a club's own page everybody knows whose tournaments they are. */
  hidesClub?: boolean
  /** How this page calls the formats, where it has words of its own. */
  formatLabels?: Record<string, string>
  /**
   * Gets the id of the player pressed in an opened tournament; the winner in the summary doesn't
   * call it.
   */
  onPlayerClick: (id: string) => void
  /** There are more than these. */
  onMore?: () => void
  /**
   * Matters only together with `onMore`, as it puts that button into its loading state.
   */
  isReading?: boolean
}

/** Evenings that are over: pressed, one tells how it was played out. */
export function FinishedTournaments(props: FinishedTournamentsProps) {
  const { tournaments, hidesClub, formatLabels, onPlayerClick, onMore, isReading } = props
  return (
    <>
      {/* What lies in a closed one would be read at once. */}
      <Accordion variant="separated" className={classes.list} keepMounted={false}>
        {tournaments.map((tournament) => (
          <Accordion.Item key={tournament.id} value={tournament.id ?? ''}>
            <Accordion.Control>
              <Summary tournament={tournament} hidesClub={hidesClub} formatLabels={formatLabels} />
            </Accordion.Control>
            <Accordion.Panel>
              <FinishedLines tournament={tournament} onPlayerClick={onPlayerClick} />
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

interface SummaryProps extends Pick<FinishedTournamentsProps, 'hidesClub' | 'formatLabels'> {
  tournament: FinishedTournament
}

/**
 * Built of spans throughout, because it is placed inside the accordion's control, which is a
 * button and may hold no block elements such as div.
 */
function Summary({ tournament, hidesClub, formatLabels = {} }: SummaryProps) {
  const { name, start_time, participation_fee: fee, players, knockouts, has_bounties } = tournament
  // An empty string falls back to freezeout as well as null does, which `??` would not do.
  const format = tournament.tournament_format || 'freezeout'
  const { club_name, club_logo } = tournament
  // Without a winner id the whole medal block is omitted; a missing name alone only leaves the
  // avatar with an empty one.
  const { winner_id, winner_name, winner_avatar } = tournament
  // Entries that don't apply are false or null. The fee stands here only when the club is hidden
  // and the fee isn't zero; otherwise the fund at the right is worked out from it: a fee of 1000
  // and 20 players give 20000, and a missing fee or player count gives 0.
  const facts = [
    !hidesClub && club_name,
    formatDayOfYear(start_time),
    counted(players ?? 0, PLAYERS),
    hidesClub && fee ? formatRubles(fee) : null,
    knockouts ? `${formatNumber(knockouts)} KO` : null,
    has_bounties && 'Bounty',
  ]
  return (
    <span className={classes.summary}>
      {!hidesClub && <ClubLogo club={{ name: club_name ?? '♠', logo_url: club_logo }} />}
      <span className={classes.told}>
        <span>
          <b>{name}</b> <Badge variant="default">{formatLabels[format] ?? formatName(format)}</Badge>
          <Text component="span" size="sm" c="dimmed" display="block">
            <FactLine facts={facts} />
          </Text>
        </span>
        <span className={classes.outcome}>
          {winner_id && (
            <span className={classes.winner}>
              🥇{' '}
              <PlayerAvatar
                player={{ id: winner_id, name: winner_name ?? '', avatar_url: winner_avatar }}
                size={28}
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
