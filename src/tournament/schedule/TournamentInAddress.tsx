import { lazy, Suspense } from 'react'
import { useLast } from '@/ui/use-dialog.ts'
import type { ListedTournament } from './queries.ts'
import { useTournamentInAddress } from './tournament-address.ts'

/** Fetched with the first press. */
const TournamentDetailsDialog = lazy(() =>
  import('./TournamentDetailsDialog.tsx').then((module) => ({ default: module.TournamentDetailsDialog })),
)

/** The details of the tournament that stands in the address; a page has them once. */
export function TournamentInAddress({ tournaments }: { tournaments?: readonly ListedTournament[] }) {
  const { value, close } = useTournamentInAddress()
  const shown = useLast(value)
  // Whether it is still there is known once they are read.
  if (!shown || !tournaments) return null
  return (
    <Suspense>
      <TournamentDetailsDialog
        tournament={tournaments.find(({ id }) => id === shown)}
        opened={value !== null}
        onClose={close}
      />
    </Suspense>
  )
}
