import { CalendarClock } from 'lucide-react'
import { useSite } from '@/core/site/site.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { useCancelRegistration } from '@/tournament/schedule/actions.ts'
import { chooseNext } from '@/tournament/schedule/next-tournament.ts'
import { canCancel } from '@/tournament/schedule/own-places.ts'
import { usePlayerRegistrations } from '@/tournament/schedule/player-registrations.ts'
import { MyNextTournamentCard } from './MyNextTournamentCard.tsx'
import { SectionHeader } from './SectionHeader.tsx'

/** What a start page shows a player of his own; nothing while he has entered nowhere. */
export default function NextTournament() {
  const { data: player } = useOwnPlayer()
  return player && <NextOf playerId={player.id} />
}

function NextOf({ playerId }: { playerId: string }) {
  const { hasScreen } = useSite()
  const { data: entries = [] } = usePlayerRegistrations(playerId)
  const [cancel] = useCancelRegistration(playerId)
  const next = chooseNext(entries, new Date())
  if (!next) return null
  return (
    <section>
      <SectionHeader label="Мой турнир" icon={CalendarClock} to="/profile" />
      <MyNextTournamentCard
        key={next.id}
        myNextTournament={next}
        to={hasScreen('/tournaments') ? '/tournaments' : '/profile'}
        onCancel={canCancel(next) ? () => cancel(next) : undefined}
      />
    </section>
  )
}
