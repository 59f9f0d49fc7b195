/*
 * Asks an edge function for a bot's username and draws its Telegram link as a QR code. The answer
 * is cached under the club id, with null as a key of its own, and does not go stale with age.
 */
import { useQuery } from '@tanstack/react-query'
import { QRCodeSVG } from 'qrcode.react'
import { invokeEdgeFunctionWithRetry } from '@/core/backend/functions.ts'
import classes from './FullscreenTimerDisplay.module.css'

async function readBotName(clubId: string | null): Promise<string | null> {
  const { data } = await invokeEdgeFunctionWithRetry<{ username: string | null }>('get-bot-info', {
    club_id: clubId,
  })
  return data?.username ?? null
}

/** Leads the players to the club's bot, or to the platform's; nothing while there is none. */
export function ClubQrCode({ clubId }: { clubId: string | null }) {
  const { data: bot } = useQuery({
    queryKey: ['club-bot', clubId],
    queryFn: () => readBotName(clubId),
    staleTime: Number.POSITIVE_INFINITY,
  })
  // Ends here both while the name is loading and when the answer holds none.
  if (!bot) return null
  return <QRCodeSVG className={classes.code} value={`https://t.me/${bot}`} level="L" title="Telegram QR" />
}
