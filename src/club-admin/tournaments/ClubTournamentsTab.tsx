import { Activity, lazy, Suspense, useEffect, useLayoutEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { backendNow } from '@/core/backend/backend-time.ts'
import { comparePlay } from '@/tournament/record/play-order.ts'
import { entryOf } from '@/ui/dialogs/history-entry.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { type ClubPanel, CURRENT_TOURNAMENT } from '../panel.ts'
import { useClubTournamentList } from '../queries.ts'
import { TournamentCards } from './TournamentCards.tsx'

const ClubTD = lazy(async () => {
  const { ClubTD } = await import('@/tournament/director/club/ClubTD.tsx')
  return { default: ClubTD }
})

/** The club's tournaments. The one that is run takes the whole tab; behind it the list stays as it was left. */
export default function ClubTournamentsTab({ clubId, openTab }: ClubPanel) {
  const { tournament: named } = openTab.details
  const managed = named === CURRENT_TOURNAMENT ? undefined : named
  useCurrentTournament(clubId, openTab)
  const navigate = useNavigate()
  const list = useRef({ scrolled: 0, entry: -1 })
  const manage = (tournament: string) => {
    list.current = { scrolled: window.scrollY, entry: entryOf() }
    openTab.open('tournaments', { tournament })
  }
  /** To the list that he came from, so that the browser's Back doesn't lead into the tournament again. */
  const leave = () => {
    const { entry } = list.current
    if (entry < 0) openTab.open('tournaments', {})
    else navigate(entry - entryOf())
  }
  useLayoutEffect(() => {
    window.scrollTo(0, managed ? 0 : list.current.scrolled)
  }, [managed])
  return (
    <>
      {managed && (
        <Suspense fallback={<WaitingState />}>
          <ClubTD key={managed} tournamentId={managed} onBack={leave} />
        </Suspense>
      )}
      <Activity mode={managed ? 'hidden' : 'visible'}>
        <TournamentCards onManage={manage} />
      </Activity>
    </>
  )
}

/** Puts the tournament being played, or else the next one, in the place of the word for it. */
function useCurrentTournament(clubId: string, { details, setDetails }: ClubPanel['openTab']) {
  const { data: tournaments } = useClubTournamentList(clubId)
  const isAsked = details.tournament === CURRENT_TOURNAMENT
  useEffect(() => {
    if (!isAsked || !tournaments) return
    const [current] = tournaments.filter((one) => !one.is_archived).sort(comparePlay(backendNow()))
    setDetails({ tournament: current?.id })
  })
}
