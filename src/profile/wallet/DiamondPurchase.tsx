/*
 * Wraps the purchase form in a dialog that opens only where diamonds are sold.
 */
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { BuyDiamonds } from './BuyDiamonds.tsx'
import { useSellsDiamonds } from './queries.ts'

interface DiamondPurchaseProps {
  playerId: string
  isOpen: boolean
  onClose: () => void
}

export function DiamondPurchase({ playerId, isOpen, onClose }: DiamondPurchaseProps) {
  // Counts as not selling until the answer arrives, so a dialog asked for early stays closed until
  // then.
  const { data: isSelling = false } = useSellsDiamonds()
  return (
    <EditorDialog
      opened={isSelling && isOpen}
      onClose={onClose}
      title="Покупка алмазов"
      text="100 ₽ = 500 💎"
      size="md"
    >
      <BuyDiamonds playerId={playerId} onClose={onClose} />
    </EditorDialog>
  )
}
