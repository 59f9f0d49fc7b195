import { Activity, lazy, Suspense, useLayoutEffect, useRef } from 'react'
import { WaitingState } from '@/ui/States.tsx'
import type { ClubPanel } from '../tabs.ts'
import { TournamentCards } from './TournamentCards.tsx'

const ClubTD = lazy(async () => {
  const { ClubTD } = await import('@/tournament/director/club/ClubTD.tsx')
  return { default: ClubTD }
})

/** The club's tournaments. The one that is run takes the whole tab; behind it the list stays as it was left. */
export default function ClubTournamentsTab({ openTab }: ClubPanel) {
  const managed = openTab.details.tournament
  const scrolled = useRef(0)
  const manage = (tournament?: string) => {
    if (tournament) scrolled.current = window.scrollY
    openTab.setDetails({ tournament })
  }
  useLayoutEffect(() => {
    window.scrollTo(0, managed ? 0 : scrolled.current)
  }, [managed])
  return (
    <>
      {managed && (
        <Suspense fallback={<WaitingState />}>
          <ClubTD key={managed} tournamentId={managed} onBack={() => manage()} />
        </Suspense>
      )}
      <Activity mode={managed ? 'hidden' : 'visible'}>
        <TournamentCards onManage={manage} />
      </Activity>
    </>
  )
}
