import { Button } from '@mantine/core'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { useSellsDiamonds } from './queries.ts'

const DiamondPurchase = optional(async () => (await import('./DiamondPurchase.tsx')).DiamondPurchase)

/** Buying diamonds, over whatever costs some. */
export function usePurchase() {
  const { value, open, close } = useInAddress('buy')
  return { isOpen: value === 'diamonds', open: () => open('diamonds'), close }
}

/** Stands once on each page that offers it. */
export function PurchaseInAddress({ playerId }: { playerId: string }) {
  const { isOpen, close } = usePurchase()
  return (
    <OnceOpen isOpen={isOpen} onClose={close}>
      <DiamondPurchase playerId={playerId} isOpen={isOpen} onClose={close} />
    </OnceOpen>
  )
}

/** For somebody who has too few; nothing where none are sold. */
export function BuyDiamondsButton() {
  const { data: isSelling } = useSellsDiamonds()
  const { open } = usePurchase()
  return (
    isSelling && (
      <Button size="lg" px="xs" onClick={open}>
        Купить алмазы
      </Button>
    )
  )
}
