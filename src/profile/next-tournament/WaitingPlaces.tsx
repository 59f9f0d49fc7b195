/*
 * Lists the tournaments in whose queue the player stands, as cards that can be pulled aside to
 * leave the queue. Each queue row gives an id and a place; the tournament is then loaded by that
 * id, and its card is drawn once it has arrived.
 */
import { useOwnPlayer } from '@/player/own-player.ts'
import { useOwnEntryActions } from '@/tournament/schedule/actions.ts'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { type ListedTournament, useLinkedTournament, useQueuePlaces } from '@/tournament/schedule/queries.ts'
import { MyNextTournamentCard } from './MyNextTournamentCard.tsx'

interface WaitingPlacesProps {
  playerId: string
  /** On a club's pages only those there. */
  clubId?: string
}

/** Full tournaments in whose queue a player stands. */
export function WaitingPlaces({ playerId, clubId }: WaitingPlacesProps) {
  const { data: places = [] } = useQueuePlaces(playerId)
  // Rows with a notification time are left out here. A row without a place is shown as number 1.
  return places.map(
    ({ tournament_id: id, place, notified_at }) =>
      id && !notified_at && <WaitingPlace key={id} id={id} place={place ?? 1} clubId={clubId} />,
  )
}

function WaitingPlace({ id, clubId, place }: { id: string; clubId?: string; place: number }) {
  const { data: tournament } = useLinkedTournament(id)
  // The club is known only from the loaded tournament, so the filter has to wait for it.
  if (!tournament || (clubId && tournament.clan_id !== clubId)) return null
  return <WaitingCard tournament={tournament} place={place} />
}

/**
 * A component of its own, because its hooks need a loaded tournament and can't be called after the
 * early return above.
 */
function WaitingCard({ tournament, place }: { tournament: ListedTournament; place: number }) {
  const { data: player } = useOwnPlayer()
  const { leaveQueue } = useOwnEntryActions(tournament, player)
  const details = useTournamentInAddress()
  return (
    <MyNextTournamentCard
      tournament={tournament}
      waiting={`Лист ожидания · №${place}`}
      onOpen={() => details.open(tournament.id)}
      onCancel={() => leaveQueue()}
    />
  )
}
