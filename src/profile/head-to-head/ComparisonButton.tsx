import { Button } from '@mantine/core'
import { Swords } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { usePublicPlayer } from '../public/queries.ts'
import type { Rival } from './HeadToHead.tsx'

const HeadToHeadDialog = optional(async () => (await import('./HeadToHeadDialog.tsx')).HeadToHeadDialog)

/** In the address while the dialog is open and nobody is chosen yet. */
const NOBODY = 'choose'

/** Compares a player with somebody whom the visitor picks. A link leads to the same two. */
export function ComparisonButton({ player }: { player: Rival }) {
  const { value, open, close } = useInAddress('compare')
  const { data: opponent } = usePublicPlayer(value && value !== NOBODY ? value : '')
  return (
    <>
      <Button leftSection={<Swords size={18} />} onClick={() => open(NOBODY)}>
        Сравнить
      </Button>
      <OnceOpen isOpen={value !== null} onClose={close}>
        <HeadToHeadDialog
          player={player}
          opponent={opponent ?? undefined}
          open={value !== null}
          onClose={close}
          onChoose={(rival) => open(rival?.id ?? NOBODY)}
        />
      </OnceOpen>
    </>
  )
}
