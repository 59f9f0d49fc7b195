import { useGoneFromAddress, useInAddress } from '@/core/site/in-address.ts'
import type { RankedPlayer } from '@/player/ranked-player.ts'
import { useStanding } from '@/player/standing.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { usePublicPlayer } from './queries.ts'

/** Fetched with the first press. */
const PlayerProfileModal = optional(async () => (await import('./PlayerProfileModal.tsx')).PlayerProfileModal)

const PARAMETER = 'player'

/** Opens a player over the page that names him; Back closes him again. */
export const usePlayerInAddress = () => useInAddress(PARAMETER)

interface PlayerInAddressProps {
  /** The players of the page: their figures are those that it shows. */
  known?: readonly RankedPlayer[]
  /** As this club knows him; who hasn't played there is shown with what he did elsewhere. */
  clubId?: string
}

/** The dialog about the player whom the address names; a page has it once. */
export function PlayerInAddress({ known = [], clubId }: PlayerInAddressProps) {
  const { value, close } = usePlayerInAddress()
  const listed = known.find(({ id }) => id === value)
  const { data: found } = usePublicPlayer(listed ? '' : (value ?? ''))
  const standing = useStanding(found ?? undefined, clubId)
  const player = listed ?? standing
  useGoneFromAddress(Boolean(value) && !listed && found === null, 'Этого игрока больше нет', close)
  return (
    <OnceOpen isOpen={value !== null} onClose={close}>
      <PlayerProfileModal
        player={player}
        clubId={standing?.rating === 'earned' ? undefined : clubId}
        opened={Boolean(value && player)}
        onClose={close}
      />
    </OnceOpen>
  )
}
