import { Activity, Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { idle } from '@/core/pause.ts'
import { useAddress } from '@/core/site/use-address.ts'
import { comparePlay } from '@/tournament/record/play-order.ts'
import { entryOf } from '@/ui/dialogs/history-entry.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { type ClubPanel, CURRENT_TOURNAMENT } from '../panel.ts'
import { useClubTournamentList } from '../queries.ts'
import { ClubTD } from './open-tournament.ts'
import { TournamentCards } from './TournamentCards.tsx'

/** The club's tournaments. The one that is run takes the whole tab; behind it the list stays as it was left. */
export default function ClubTournamentsTab({ clubId, openTab }: ClubPanel) {
  const { tournament: named } = openTab.details
  const managed = named === CURRENT_TOURNAMENT ? undefined : named
  const isAsked = named === CURRENT_TOURNAMENT
  const navigate = useNavigate()
  const { change } = useAddress()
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
  // Whoever comes straight to a tournament sees that first.
  const [hasList, setHasList] = useState(!managed)
  if (!managed && !hasList) setHasList(true)
  useEffect(() => {
    idle().then(() => setHasList(true))
  }, [])
  useLayoutEffect(() => {
    window.scrollTo(0, managed ? 0 : list.current.scrolled)
  }, [managed])
  return (
    <>
      {isAsked && <CurrentTournament clubId={clubId} openTab={openTab} />}
      {managed && (
        <Suspense fallback={<WaitingState />}>
          <ClubTD
            key={managed}
            clubId={clubId}
            tournamentId={managed}
            onBack={leave}
            onOtherClub={(id) => change((address) => address.set('club', id), { replace: true })}
          />
        </Suspense>
      )}
      {hasList && (
        <Activity mode={managed ? 'hidden' : 'visible'}>
          <TournamentCards onManage={manage} />
        </Activity>
      )}
    </>
  )
}

/** Puts the tournament being played, or else the next one, in the place of the word for it. */
function CurrentTournament({ clubId, openTab: { setDetails } }: Pick<ClubPanel, 'clubId' | 'openTab'>) {
  const { data: tournaments } = useClubTournamentList(clubId)
  useEffect(() => {
    if (!tournaments) return
    const [current] = tournaments.filter((one) => !one.is_archived).sort(comparePlay)
    setDetails({ tournament: current?.id })
  })
  return null
}
