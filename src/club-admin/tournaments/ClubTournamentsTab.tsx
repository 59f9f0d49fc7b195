import { Activity, useLayoutEffect, useRef } from 'react'
import { ClubTD } from '@/tournament/director/club/ClubTD.tsx'
import type { ClubPanel } from '../tabs.ts'
import { TournamentCards } from './TournamentCards.tsx'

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
      {managed && <ClubTD key={managed} tournamentId={managed} onBack={() => manage()} />}
      <Activity mode={managed ? 'hidden' : 'visible'}>
        <TournamentCards onManage={manage} />
      </Activity>
    </>
  )
}
