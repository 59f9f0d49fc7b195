import { CalendarClock } from 'lucide-react'
import { useOwnPlayer } from '@/core/own-player.ts'
import { useSite } from '@/core/site.ts'
import { useCancelRegistration } from '../actions.ts'
import { usePlayerRegistrations } from '../queries.ts'
import { canCancel } from '../registrations/registrations.ts'
import { MyNextTournamentCard } from './MyNextTournamentCard.tsx'
import { chooseNext } from './next-tournament.ts'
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
