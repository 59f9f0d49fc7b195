import { TournamentInAddress } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { AggregatorDesktopHome } from './AggregatorDesktopHome.tsx'
import { AggregatorMobileHome } from './AggregatorMobileHome.tsx'

/** The city's poker for players: where to play tonight, which clubs there are, who leads and who has just won. */
export default function PortalHome() {
  const isWide = useScreen('desktop')
  return (
    <>
      {isWide ? <AggregatorDesktopHome /> : <AggregatorMobileHome />}
      <TournamentInAddress />
    </>
  )
}
