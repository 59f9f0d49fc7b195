import { Anchor } from '@mantine/core'
import { useNavigate } from 'react-router'
import { useInAddress } from '@/core/site/in-address.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useNameClub } from '@/tournament/schedule/name-club.ts'
import { useOwnEntries } from '@/tournament/schedule/own-entries.ts'
import { canCancel, getSeatText, isPlaying, putPlayingFirst } from '@/tournament/schedule/own-places.ts'
import { useQueuePlaces } from '@/tournament/schedule/queries.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { OfferedPlaces } from '../entries/OfferedPlaces.tsx'
import { LobbyInAddress } from '../lobby/LobbyInAddress.tsx'
import { useOtherSelves } from '../own-account/other-selves.ts'
import { UnheardClubs } from '../UnheardClubs.tsx'
import { HeldRoom, roomOf } from './HeldRoom.tsx'
import { MyNextTournamentCard } from './MyNextTournamentCard.tsx'
import { WaitingPlaces } from './WaitingPlaces.tsx'

const FoundSelf = optional(async () => (await import('../own-account/OtherSelf.tsx')).FoundSelf)

/** The one being played and the next, so that the rest of the page begins in sight. */
const SHOWN = 2

interface NextTournamentProps {
  /** On a club's pages only what he plays there. */
  clubId?: string
  /** Opens the list of all in the profile, where that is a tab instead of a page. */
  onAll?: () => void
}

/**
 * What a start page shows a player of his own: a place that was freed for him, where he sits, where he plays
 * next, and where he waits for a place.
 * Nothing while he has entered nowhere.
 */
export default function NextTournament(props: NextTournamentProps) {
  const { data: player, isLoading } = useOwnPlayer()
  return player ? (
    <OwnTournaments playerId={player.id} {...props} />
  ) : (
    <HeldRoom name={roomOf(props.clubId)} isWaiting={isLoading} />
  )
}

function OwnTournaments({ playerId, clubId, onAll }: NextTournamentProps & { playerId: string }) {
  const { queries, unheard } = useOwnEntries(playerId, clubId)
  const readings = [useQueuePlaces(playerId), ...queries]
  const isWaiting = readings.some(({ isLoading, failureCount }) => isLoading && !failureCount)
  return (
    <>
      <HeldRoom name={roomOf(clubId)} isWaiting={isWaiting}>
        {!isWaiting && (
          <>
            <UnheardClubs clubIds={unheard} />
            <OfferedPlaces playerId={playerId} clubId={clubId} />
            <NotedSelf />
            <NextOf playerId={playerId} clubId={clubId} onAll={onAll} />
            <WaitingPlaces playerId={playerId} clubId={clubId} />
          </>
        )}
      </HeldRoom>
      <LobbyInAddress playerId={playerId} />
    </>
  )
}

/** He may be entered as somebody whom his club has noted under another name, and looks for his seat here. */
function NotedSelf() {
  const { data: player } = useOwnPlayer()
  const { asked } = useOtherSelves()
  const found = asked.find(({ has_account }) => !has_account)
  return found && player && <FoundSelf key={found.id} name={player.name} found={found} />
}

function NextOf({ playerId, clubId, onAll }: NextTournamentProps & { playerId: string }) {
  const { entries, queries } = useOwnEntries(playerId, clubId)
  const nameClub = useNameClub(entries)
  const [cancel] = useCancelEntry(playerId)
  const details = useTournamentInAddress()
  const lobby = useInAddress('lobby')
  const navigate = useNavigate()
  if (!entries) {
    const failed = queries.find(({ isError }) => isError)
    return <Unread query={failed} failed="Ваши турниры не загрузились" waiting={null} />
  }
  if (!entries.length) return null
  return (
    <>
      <SectionHeading title={entries.length > 1 ? `Мои турниры (${entries.length})` : 'Мой турнир'}>
        <Anchor component="button" onClick={onAll ?? (() => navigate('/profile?part=tournaments'))}>
          Все
        </Anchor>
      </SectionHeading>
      {putPlayingFirst(entries)
        .slice(0, SHOWN)
        .map((entry) => (
          <MyNextTournamentCard
            key={entry.id}
            tournament={entry.tournament}
            club={nameClub(entry)}
            seat={getSeatText(entry)}
            waiting={entry.status === 'waitlisted' ? 'Лист ожидания' : undefined}
            // Only what is published has details.
            onOpen={() =>
              (isPlaying(entry) || !entry.tournament.is_published ? lobby : details).open(entry.tournament_id)
            }
            onCancel={canCancel(entry) ? () => cancel(entry) : undefined}
          />
        ))}
    </>
  )
}
