import { Stack } from '@mantine/core'
import { Crown } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useTranslation } from '@/core/texts/texts.ts'
import { TournamentRow } from '@/tournament/schedule/TournamentRow.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { CLUBS, counted, PLAYERS } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { AllLink } from './AllLink.tsx'
import classes from './ClubsWithSchedule.module.css'
import { type HomeClub, useHomeClubs } from './use-home-clubs.ts'

interface ClubsWithScheduleProps {
  /** How many clubs are in sight, and how many tournaments of each. */
  shown: number
  upcoming: number
}

/** Each club with what it plays next. */
export function ClubsWithSchedule({ shown, upcoming }: ClubsWithScheduleProps) {
  const { t } = useTranslation()
  const { query, clubs } = useHomeClubs(upcoming)
  const details = useTournamentInAddress()
  const more = clubs.length - shown
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Клубы и расписание" caption={clubs.length > 0 && counted(clubs.length, CLUBS)}>
        <AllLink to="/clans">Все клубы</AllLink>
      </SectionHeading>
      <QueryState
        query={query}
        waiting={<WaitingRows />}
        empty={
          <EmptyState icon={Crown} title={t('clubs.notCreatedTitle')} text={t('clubs.notCreatedHint')} />
        }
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

const ClubRow = ({ club }: { club: HomeClub }) => (
  <Row
    leading={
      <span className={classes.leading}>
        <ClubLogo club={club} size={48} />
      </span>
    }
    title={club.name}
    caption={club.upcoming.length ? counted(club.members, PLAYERS) : 'Нет запланированных турниров'}
    figure={
      club.live > 0 && (
        <span className={classes.live}>
          <LiveDot /> {club.live} live
        </span>
      )
    }
    to={`/club/${club.id}`}
  />
)
