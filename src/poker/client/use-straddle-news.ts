/*
 * Shows a toast for each new `straddlePosted` object: the effect goes by its identity, so other
 * renders of the table don't repeat the message.
 */
import { useEffect } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { GameServerTable } from './use-game-table.ts'

/** Tells who has put in a straddle. */
export function useStraddleNews({ straddlePosted }: GameServerTable) {
  useEffect(() => {
    if (!straddlePosted) return
    const { playerName, amount, isMississippi } = straddlePosted
    toast.info(
      `⚡ ${playerName} делает ${isMississippi ? 'Mississippi ' : ''}Straddle: ${formatNumber(amount)}`,
    )
  }, [straddlePosted])
}
