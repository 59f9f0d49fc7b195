import { EntryButton } from '@/tournament/schedule/cards/EntryButton.tsx'
import { useLinkedTournament, useQueuePlaces } from '@/tournament/schedule/queries.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'

interface OfferedPlacesProps {
  playerId: string
  /** On a club's pages only those there. */
  clubId?: string
}

/** Places in full tournaments that were freed for a player, his for a few minutes only. */
export function OfferedPlaces({ playerId, clubId }: OfferedPlacesProps) {
  const { data: places = [] } = useQueuePlaces(playerId)
  return places.map(
    ({ tournament_id: id, notified_at }) =>
      id && notified_at && <OfferedPlace key={id} id={id} clubId={clubId} />,
  )
}

function OfferedPlace({ id, clubId }: { id: string; clubId?: string }) {
  const { data: tournament } = useLinkedTournament(id)
  if (!tournament || (clubId && tournament.clan_id !== clubId)) return null
  return (
    <Card
      title={tournament.name}
      caption={formatDateTime(tournament.start_time)}
      tone="warning"
      actions={<EntryButton tournament={tournament} />}
    />
  )
}
