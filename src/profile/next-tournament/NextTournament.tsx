import { CalendarClock } from 'lucide-react'
import { useSite } from '@/core/site/site.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { useCancelRegistration } from '@/tournament/schedule/actions.ts'
import { chooseNext } from '@/tournament/schedule/next-tournament.ts'
import { canCancel, isPlaying } from '@/tournament/schedule/own-places.ts'
import { TOURNAMENT_PARAMETER } from '@/tournament/schedule/tournament-address.ts'
import { useOwnEntries } from '../public/queries.ts'
import { OfferedPlaces } from '../registrations/OfferedPlaces.tsx'
import { MyNextTournamentCard } from './MyNextTournamentCard.tsx'
import { SectionHeader } from './SectionHeader.tsx'

/**
 * What a start page shows a player of his own: a place that was freed for him, and where he plays next. Nothing while
 * he has entered nowhere.
 */
export default function NextTournament() {
  const { data: player } = useOwnPlayer()
  return (
    player && (
      <>
        <OfferedPlaces playerId={player.id} />
        <NextOf playerId={player.id} />
      </>
    )
  )
}

function NextOf({ playerId }: { playerId: string }) {
  const { hasScreen } = useSite()
  const { entries = [] } = useOwnEntries(playerId)
  const [cancel] = useCancelRegistration(playerId)
  const next = chooseNext(entries, new Date())
  if (!next) return null
  const { tournament_id: id } = next
  const details = hasScreen('/tournaments') ? `/tournaments?${TOURNAMENT_PARAMETER}=${id}` : '/profile'
  return (
    <section>
      <SectionHeader label="Мой турнир" icon={CalendarClock} to="/profile" />
      <MyNextTournamentCard
        key={next.id}
        myNextTournament={next}
        to={isPlaying(next) ? `/profile?lobby=${id}` : details}
        onCancel={canCancel(next) ? () => cancel(next) : undefined}
      />
    </section>
  )
}
