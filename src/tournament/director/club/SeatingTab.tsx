import ClubTableSeating from '../../seating/board/ClubTableSeating.tsx'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

export default function SeatingTab({ tournament, registrations }: ClubDirectorPanel) {
  const ending = useEnding({ tournament, registrations })
  return <ClubTableSeating tournament={tournament} registrations={registrations} ending={ending} />
}
