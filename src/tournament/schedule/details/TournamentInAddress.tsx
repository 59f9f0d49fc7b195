/*
 * Reads a tournament id from the address and shows that tournament's details in a dialog. The id
 * also keys the query handed to the dialog, and closing goes back through the address hook's
 * `close`.
 */
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { useLinkedTournament } from '../queries.ts'
import { useTournamentInAddress } from './tournament-address.ts'

/** Fetched with the first press. */
const TournamentDetailsDialog = optional(
  async () => (await import('./TournamentDetailsDialog.tsx')).TournamentDetailsDialog,
)

/** The details of the tournament that stands in the address; a page has them once. */
export function TournamentInAddress({ hidesClub }: { hidesClub?: boolean }) {
  const { value, close } = useTournamentInAddress()
  const shown = useLast(value)
  // `opened` follows the address, not `shown`, so the dialog can be rendered closed while an id is
  // at hand.
  return (
    shown && <LinkedTournament id={shown} hidesClub={hidesClub} opened={value !== null} onClose={close} />
  )
}

interface LinkedTournamentProps {
  id: string
  hidesClub?: boolean
  opened: boolean
  onClose: () => void
}

/**
 * `useLinkedTournament` runs in this component's own render, opened or not, so it must stay
 * unconditional.
 */
export const LinkedTournament = ({ id, ...dialog }: LinkedTournamentProps) => (
  <OnceOpen isOpen={dialog.opened} onClose={dialog.onClose}>
    <TournamentDetailsDialog id={id} query={useLinkedTournament(id)} {...dialog} />
  </OnceOpen>
)
