/*
 * Shows up to ten tournaments that are still to come as slides, with a link to the full schedule.
 * Tournaments and clubs come from separate queries, joined here by club id to give the slides
 * their pictures. Nothing is drawn while there is nothing to come.
 */
import { Badge, Group, Stack } from '@mantine/core'
import { usePublicClubs } from '@/club/public-clubs.ts'
import { useNow } from '@/core/device/use-now.ts'
import { isToCome } from '@/tournament/record/play-order.ts'
import { TournamentSlides } from '@/tournament/schedule/cards/TournamentSlides.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { AllLink } from './AllLink.tsx'
import { knownFirst } from './club-summaries.ts'

const SHOWN = 10
const SECONDS = 4

/** What starts next in the city, one after the other, each with the way in. */
export function UpcomingTournamentsCarousel() {
  const { data: tournaments } = useTournaments()
  const { data: clubs = [] } = usePublicClubs()
  const details = useTournamentInAddress()
  const now = useNow()
  // The order is set before the cut, so new clubs lose their places first: of twelve to come,
  // three by new clubs, nine others and one new remain.
  const upcoming = knownFirst(tournaments ?? [])
    .filter((one) => isToCome(one, now))
    .slice(0, SHOWN)
  // A club without photos yields an empty list, which `flatMap` drops, so it has no entry in the
  // map.
  const pictures = new Map(clubs.flatMap(({ id, photos: [first] }) => (first ? [[id, first.url]] : [])))
  if (!upcoming.length) return null
  return (
    <Stack component="section" gap="md">
      <SectionHeading
        title={
          <Group gap="sm">
            Ближайшие турниры <Badge variant="default">{upcoming.length}</Badge>
          </Group>
        }
      />
      <TournamentSlides
        tournaments={upcoming}
        count={SHOWN}
        pace={SECONDS}
        clubPictures={pictures}
        onOpen={({ id }) => details.open(id)}
      />
      <AllLink to="/tournaments">Все турниры</AllLink>
    </Stack>
  )
}
