import { QRCodeSVG } from 'qrcode.react'
import { useBot } from '@/core/site/use-bot.ts'
import classes from './FullscreenTimerDisplay.module.css'

/** Leads the players to the club's bot, or to the platform's; nothing while there is none. */
export function ClubQrCode({ clubId }: { clubId: string | null }) {
  const { data: bot } = useBot(clubId)
  if (!bot?.username) return null
  return (
    <QRCodeSVG
      className={classes.code}
      value={`https://t.me/${bot.username}`}
      level="L"
      title="Telegram QR"
    />
  )
}
