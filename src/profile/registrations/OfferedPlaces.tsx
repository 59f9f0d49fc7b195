/*
 * Shows a card with an entry button for each tournament that has offered a queued player a place.
 * The queue is read first and cut down to tournament ids; then the tournaments are loaded and
 * matched against them.
 */
import { EntryButton } from '@/tournament/schedule/EntryButton.tsx'
import { useQueuePlaces, useTournaments } from '@/tournament/schedule/queries.ts'
import { Card } from '@/ui/Card.tsx'
import { formatDateTime } from '@/ui/format.ts'

interface OfferedPlacesProps {
  playerId: string
  clubId?: string
}

/** Places that were freed for the player while he waits in a queue: they are his for a few minutes only. */
export function OfferedPlaces({ playerId, clubId }: OfferedPlacesProps) {
  const { data: places = [] } = useQueuePlaces(playerId)
  // Without notified_at the player is still waiting, and no card is due.
  const ids = places.filter(({ notified_at }) => notified_at).map(({ tournament_id }) => tournament_id)
  return ids.length > 0 && <Offers ids={ids} clubId={clubId} />
}

/**
 * A component of its own, since a hook can't be called conditionally: the tournaments are asked
 * for only once there is an offer.
 */
function Offers({ ids, clubId }: { ids: (string | null)[]; clubId?: string }) {
  const { data: tournaments = [] } = useTournaments(clubId)
  return tournaments
    .filter(({ id }) => ids.includes(id))
    .map((tournament) => (
      <Card
        key={tournament.id}
        title={tournament.name}
        caption={formatDateTime(tournament.start_time)}
        tone="warning"
        actions={<EntryButton tournament={tournament} />}
      />
    ))
}
