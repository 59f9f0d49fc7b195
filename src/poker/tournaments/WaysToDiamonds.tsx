/*
 * Offers two ways on: buying diamonds, and a link that leads to the lobby if a free tournament
 * takes entries, otherwise to the wallet.
 */
import { Button } from '@mantine/core'
import { Link } from 'react-router'
import { BuyDiamondsButton } from '@/profile/wallet/PurchaseInAddress.tsx'
import { useSellsDiamonds } from '@/profile/wallet/queries.ts'
import { findEntryStep } from './online-entry.ts'
import { useOnlineTournaments } from './queries.ts'

/** What somebody can do who has too few diamonds for a cash table. */
export function WaysToDiamonds() {
  // Undefined until the answer is there. Only a definite false makes the second button the
  // prominent one.
  const { data: isSelling } = useSellsDiamonds()
  const { data: tournaments } = useOnlineTournaments()
  // Asked without a player (null); while the tournaments are loading the link goes to the wallet.
  const isFree = tournaments?.some((one) => findEntryStep(one, null) === 'register free')
  return (
    <>
      <BuyDiamondsButton />
      <Button
        size="lg"
        variant={isSelling === false ? 'filled' : 'default'}
        component={Link}
        to={isFree ? '/online-poker' : '/profile?part=wallet'}
      >
        {isFree ? 'Сыграть бесплатный турнир' : 'Открыть кошелёк'}
      </Button>
    </>
  )
}
