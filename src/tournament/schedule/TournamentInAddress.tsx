import { lazy, Suspense } from 'react'
import { useLast } from '@/ui/use-dialog.ts'
import { type ListedTournament, useLinkedTournament } from './queries.ts'
import { useTournamentInAddress } from './tournament-address.ts'

/** Fetched with the first press. */
const TournamentDetailsDialog = lazy(() =>
  import('./TournamentDetailsDialog.tsx').then((module) => ({ default: module.TournamentDetailsDialog })),
)

interface TournamentInAddressProps {
  /** Those of the page, whose readings the details share. */
  tournaments?: readonly ListedTournament[]
}

/** The details of the tournament that stands in the address; a page has them once. */
export function TournamentInAddress({ tournaments }: TournamentInAddressProps) {
  const { value, close } = useTournamentInAddress()
  const shown = useLast(value)
  if (!shown || !tournaments) return null
  return <Details key={shown} id={shown} tournaments={tournaments} opened={value !== null} onClose={close} />
}

interface DetailsProps extends Required<TournamentInAddressProps> {
  id: string
  opened: boolean
  onClose: () => void
}

function Details({ id, tournaments, ...dialog }: DetailsProps) {
  const listed = tournaments.find((one) => one.id === id)
  // The list may be the one of the last visit, or leave out what only a link leads to.
  const { data: linked } = useLinkedTournament(id, !listed)
  const found = listed ?? linked
  const last = useLast(found ?? null)
  const tournament = found === undefined ? last : found
  if (found === undefined && !last) return null
  return (
    <Suspense>
      <TournamentDetailsDialog tournament={tournament ?? undefined} {...dialog} />
    </Suspense>
  )
}
