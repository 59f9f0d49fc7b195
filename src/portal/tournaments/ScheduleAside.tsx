/*
 * Builds the side column beside the schedule: figures over the whole list, the nearest tournament,
 * the first few organizing clubs and two links to other pages. Everything is worked out from
 * `tournaments` on each render, with the clock from `useNow` deciding what is still to come. The
 * component keeps no choice of its own: the chosen club and the count of open registrations come
 * in as props, and presses go back out through `onClub` and `onOpen`.
 */
import { MapPin, Trophy } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { sum } from '@/core/sum.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { isToCome } from '@/tournament/record/play-order.ts'
import type { ListedTournament } from '@/tournament/schedule/queries.ts'
import { AnimatedNumber } from '@/ui/figures/AnimatedNumber.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatShortDate, formatTime } from '@/ui/text/format.ts'
import { OwnPlayer } from '../OwnPlayer.tsx'
import { NavTileButton } from './NavTileButton.tsx'
import { OrganizerClubRow } from './OrganizerClubRow.tsx'
import { findOrganizers } from './organizers.ts'

const SHOWN_CLUBS = 5
const COUNTING_MS = 1000

interface ScheduleAsideProps {
  tournaments: readonly ListedTournament[]
  /** How many of those that are shown take entries. */
  open: number
  /**
   * Null and undefined both match no club's id, so no row is marked as selected.
   */
  clubId: string | null | undefined
  /**
   * Null takes the choice back. It has to be null, because the `change` of `useScheduleChoice`
   * skips a club that is undefined.
   */
  onClub: (id: string | null) => void
  onOpen: (tournament: ListedTournament) => void
}

const counting = (value: number, suffix?: string) => (
  <AnimatedNumber from={0} value={value} suffix={suffix} duration={COUNTING_MS} />
)

/** Who is looking, what the whole schedule comes to, and who plays it. */
export function ScheduleAside({ tournaments, open, clubId, onClub, onOpen }: ScheduleAsideProps) {
  const now = useNow()
  const organizers = findOrganizers(tournaments)
  // Takes the first match in list order, so it is the nearest one only while the list comes sorted
  // by start.
  const next = tournaments.find((one) => isToCome(one, now))
  // An empty schedule would give 0 / 0, which is NaN, hence the 0. Fees of 1000, 1500 and 1501
  // give 1333.67, which is shown as 1334.
  const meanFee = tournaments.length ? sum(tournaments.map(entryFee)) / tournaments.length : 0
  return (
    <>
      <OwnPlayer />
      <Card title="Аналитика">
        <Facts
          items={[
            ['Общий RPS пул', counting(sum(tournaments.map(({ counts }) => counts.rps_pool)), ' RPS')],
            ['Средний бай-ин', counting(Math.round(meanFee), ' ₽')],
            ['Открыта регистрация', counting(open)],
            ['Клубов на платформе', counting(organizers.length)],
          ]}
        />
      </Card>
      {next && (
        <Card
          title={next.name}
          caption={`Ближайший турнир · ${formatShortDate(next.start_time)} в ${formatTime(next.start_time)}`}
          onClick={() => onOpen(next)}
        />
      )}
      {organizers.length > 0 && (
        <Card title="Клубы-организаторы">
          <RowList rows={organizers.slice(0, SHOWN_CLUBS)}>
            {(organizer) => (
              <OrganizerClubRow
                key={organizer.club.id}
                organizer={organizer}
                place={organizers.indexOf(organizer) + 1}
                isSelected={organizer.club.id === clubId}
                onClick={() => onClub(organizer.club.id === clubId ? null : organizer.club.id)}
              />
            )}
          </RowList>
        </Card>
      )}
      <NavTileButton
        icon={MapPin}
        title="Карта клубов"
        description="Найди ближайший покерный клуб"
        to="/map"
      />
      <NavTileButton
        icon={Trophy}
        title="Кросс-рейтинг"
        description="Общий рейтинг всех клубов"
        to="/cross-rating"
      />
    </>
  )
}
