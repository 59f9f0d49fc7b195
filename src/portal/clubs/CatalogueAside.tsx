/*
 * Fills the column beside the club catalogue with the visitor's own player, the leading clubs, the
 * next tournaments, the leading players and two ways onward. The clubs arrive from the parent
 * already read, while tournaments and players are read by the two smaller components below. Each
 * of those hands its query to QueryState, together with what to show while it waits and when
 * nothing comes back.
 */
import { Text } from '@mantine/core'
import { MapPin, Trophy } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { PublicClub } from '@/club/public-clubs.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { entryFee } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { TOURNAMENT_PARAMETER } from '@/tournament/schedule/details/tournament-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, formatRubles, formatShortDate, PLAYERS } from '@/ui/text/format.ts'
import { AllLink } from '../home/AllLink.tsx'
import { OwnPlayer } from '../OwnPlayer.tsx'
import { NavTileButton } from '../tournaments/NavTileButton.tsx'
import classes from './CatalogueAside.module.css'
import { useNextTournaments } from './queries.ts'

/**
 * Used for the top clubs, for the number of leaders asked for and for the waiting rows, so that a
 * waiting card has as many rows as a full list of leaders.
 */
const SHOWN = 5
/**
 * Shared by two cases: no club has an active tournament, so nothing is asked, or the query was
 * made and came back empty.
 */
const NO_TOURNAMENTS = <Text c="dimmed">Нет запланированных турниров</Text>

/** Who is looking, and who and what stands out among all clubs. */
export function CatalogueAside({ clubs }: { clubs: readonly PublicClub[] }) {
  // The order is the caller's: the first five are taken as they come, and a club's place is its
  // position in this slice plus one. The list therefore has to arrive with the best club first.
  const best = clubs.slice(0, SHOWN)
  return (
    <>
      <OwnPlayer />
      {best.length > 0 && (
        <Card level={2} title="Топ клубов">
          <RowList rows={best}>
            {(club) => (
              <Row
                key={club.id}
                leading={
                  <>
                    <PlaceBadge place={best.indexOf(club) + 1} />
                    <ClubLogo club={club} />
                  </>
                }
                title={club.name}
                caption={
                  <>
                    <span>{counted(club.members, PLAYERS)}</span>
                    <span>{formatNumber(club.active)} турн.</span>
                  </>
                }
                figure={formatNumber(club.total_rating)}
                to={`/club/${club.id}`}
              />
            )}
          </RowList>
        </Card>
      )}
      <Card level={2} title="Ближайшие турниры" actions={<AllLink to="/tournaments">Все</AllLink>}>
        {clubs.some(({ active }) => active > 0) ? <CatalogueUpcomingTournaments /> : NO_TOURNAMENTS}
      </Card>
      <Card level={2} title="Лидеры платформы" actions={<AllLink to="/cross-rating">Рейтинг</AllLink>}>
        <PlatformLeadersWidget />
      </Card>
      <NavTileButton icon={MapPin} title="Карта клубов" description="Найди ближайший клуб" to="/map" />
      <NavTileButton
        icon={Trophy}
        title="Кросс-рейтинг"
        description="Глобальный рейтинг игроков"
        to="/cross-rating"
      />
    </>
  )
}

/**
 * A component of its own, so that its hook runs only once it is mounted, which the card above does
 * when at least one club has an active tournament. Called in the card itself, the hook could not
 * be skipped by a condition.
 */
const CatalogueUpcomingTournaments = () => (
  <QueryState query={useNextTournaments()} waiting={<WaitingRows count={SHOWN} />} empty={NO_TOURNAMENTS}>
    {(tournaments) => (
      <RowList rows={tournaments}>
        {(tournament) => {
          const { id, name, status, start_time, club } = tournament
          // A fee of 0 turns its part of the caption into false, and the filter drops that as well
          // as a missing club name. A free tournament thus shows the club alone, with no bullet
          // left hanging.
          const fee = entryFee(tournament)
          // Needs the day first and one space before the month: a text like "5 мая" is split into
          // "5" and "мая", and whatever followed a second space would be lost.
          const [day, month] = formatShortDate(start_time).split(' ')
          return (
            <Row
              key={id}
              leading={
                <div className={classes.date}>
                  <b className="display">{day}</b>
                  <small>{month}</small>
                </div>
              }
              title={name}
              caption={[club?.name, fee > 0 && formatRubles(fee)].filter(Boolean).join(' • ')}
              figure={
                status === 'registration' && (
                  <TournamentStatusBadge status={status}>Рег</TournamentStatusBadge>
                )
              }
              to={`/tournaments?${TOURNAMENT_PARAMETER}=${id}`}
            />
          )
        }}
      </RowList>
    )}
  </QueryState>
)

/**
 * The answer is an object around the list, so isEmpty has to look at its players. The place comes
 * with each player and, unlike that of the clubs above, doesn't depend on the position in the
 * list.
 */
const PlatformLeadersWidget = () => (
  <QueryState
    query={useLeaderboard({ limit: SHOWN })}
    waiting={<WaitingRows count={SHOWN} />}
    isEmpty={({ players }) => !players.length}
    empty={<Text c="dimmed">Нет данных</Text>}
  >
    {({ players }) => (
      <RowList rows={players}>
        {(player) => (
          <Row
            key={player.id}
            leading={
              <>
                <PlaceBadge place={player.place} />
                <PlayerAvatar player={player} />
              </>
            }
            title={player.name}
            figure={formatNumber(player.elo_rating)}
            to="/cross-rating"
          />
        )}
      </RowList>
    )}
  </QueryState>
)
