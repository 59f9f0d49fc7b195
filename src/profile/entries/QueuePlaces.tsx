import { EntryButton } from '@/tournament/schedule/cards/EntryButton.tsx'
import { useLinkedTournament, useQueuePlaces } from '@/tournament/schedule/queries.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'

interface QueuePlacesProps {
  playerId: string
  /** Those that were freed for him, his for a few minutes only; otherwise those that he still waits for. */
  areOffered?: boolean
  /** On a club's pages only those there. */
  clubId?: string
}

/** Where a player has queued up for a full tournament. */
export function QueuePlaces({ playerId, areOffered = false, clubId }: QueuePlacesProps) {
  const { data: places = [] } = useQueuePlaces(playerId)
  return places.map(
    ({ tournament_id: id, notified_at }) =>
      id &&
      Boolean(notified_at) === areOffered && (
        <QueuePlace key={id} id={id} isOffered={areOffered} clubId={clubId} />
      ),
  )
}

function QueuePlace({ id, isOffered, clubId }: { id: string; isOffered: boolean; clubId?: string }) {
  const { data: tournament } = useLinkedTournament(id)
  if (!tournament || (clubId && tournament.clan_id !== clubId)) return null
  return (
    <Card
      title={tournament.name}
      caption={formatDateTime(tournament.start_time)}
      tone={isOffered ? 'warning' : undefined}
      actions={<EntryButton tournament={tournament} />}
    />
  )
}
