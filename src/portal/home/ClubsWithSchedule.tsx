/*
 * Lists clubs, each as a block with the club's row on top and its next tournaments below. The
 * caller sets how many clubs and how many tournaments per club; links to the full list stand in
 * the heading and, when clubs are left over, at the end. A club's row leads to its page, while a
 * tournament's row opens its details through the address.
 */
import { Stack } from '@mantine/core'
import { Crown } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { triggerHaptic } from '@/core/device/haptics.ts'
import { TournamentRow } from '@/tournament/schedule/cards/TournamentRow.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CLUBS, counted, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { NoClubs } from '../clubs/NoClubs.tsx'
import { AllLink } from './AllLink.tsx'
import classes from './ClubsWithSchedule.module.css'
import { type HomeClub, useHomeClubs } from './use-home-clubs.ts'

/**
 * Each placeholder is as high as a block with all its rows, at 4rem a row: with `upcoming` 3 that
 * is 4 × (1 + 3) = 16rem.
 */
const WAITING_CLUBS = 3

interface ClubsWithScheduleProps {
  /** How many clubs are in sight, if not all, and how many tournaments of each. */
  shown?: number
  upcoming: number
}

/** Each club with what it plays next. */
export function ClubsWithSchedule({ shown = Infinity, upcoming }: ClubsWithScheduleProps) {
  const { query, clubs } = useHomeClubs(upcoming)
  const details = useTournamentInAddress()
  // Eight clubs with three shown leave 5. Without `shown` this is minus infinity, and with fewer
  // clubs than `shown` it is negative, so the last link needs the test for more than zero.
  const more = clubs.length - shown
  // Each list mixes one club with its tournaments and tells them apart by the field `members`. A
  // tournament that gained a field of that name would be drawn as a club.
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Клубы и расписание" caption={clubs.length > 0 && counted(clubs.length, CLUBS)}>
        <AllLink to="/clans">Все клубы</AllLink>
      </SectionHeading>
      <QueryState
        query={query}
        waiting={<WaitingRows count={WAITING_CLUBS} height={`${4 * (1 + upcoming)}rem`} />}
        empty={<NoClubs icon={Crown} />}
      >
        {() =>
          clubs.slice(0, shown).map((club) => (
            <RowList key={club.id} rows={[club, ...club.upcoming]}>
              {(row) =>
                'members' in row ? (
                  <ClubRow key={row.id} club={row} />
                ) : (
                  <TournamentRow key={row.id} tournament={row} onClick={() => details.open(row.id)} />
                )
              }
            </RowList>
          ))
        }
      </QueryState>
      {more > 0 && <AllLink to="/clans">Ещё {counted(more, CLUBS)}</AllLink>}
    </Stack>
  )
}

function ClubRow({ club }: { club: HomeClub }) {
  const isWide = useScreen('desktop')
  const { id, name, members, live, upcoming } = club
  // `live > 0` matters: a bare `live` of 0 would be passed on as a number, which React prints,
  // where false shows nothing.
  return (
    <Row
      leading={
        <span className={classes.leading}>
          <ClubLogo club={club} size={48} />
        </span>
      }
      title={name}
      caption={
        <span>
          {counted(members, PLAYERS)} ·{' '}
          {upcoming.length ? (
            counted(upcoming.length, TOURNAMENTS)
          ) : (
            <em>{isWide ? 'Нет запланированных турниров' : 'Нет турниров'}</em>
          )}
        </span>
      }
      figure={
        live > 0 && (
          <span className={classes.live}>
            <LiveDot /> {live} live
          </span>
        )
      }
      to={`/club/${id}`}
      onClick={triggerHaptic}
    />
  )
}
