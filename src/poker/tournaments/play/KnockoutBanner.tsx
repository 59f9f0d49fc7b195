/*
 * Shows a short banner about one knockout, worded for whoever is looking: the one who did it, the
 * one who is out, or an onlooker. The role follows from comparing the current player's id with the
 * two ids in the event, and it picks the text, prize line and icon. A timer then calls onComplete,
 * and the parent takes the banner away.
 */
import { Portal } from '@mantine/core'
import { Skull, Trophy } from 'lucide-react'
import { useEffect } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './Bounty.module.css'

export interface KnockoutEvent {
  eliminatorPlayerId: string
  eliminatedPlayerId: string
  eliminatorPlayerName: string
  eliminatedPlayerName: string
  /** Diamonds that it paid. */
  bountyAmount: number
}

const SHOWN_MS = 4000
/**
 * Each spark gets its delay and angle from its index: number 3 has a delay of 0.3s and a turn of
 * 411 % 360 = 51 degrees.
 */
const SPARKS = 8

interface KnockoutBannerProps {
  event: KnockoutEvent
  currentPlayerId: string | null
  /** Has to stay the same while the event does. */
  onComplete: () => void
}

/** Tells for a moment who has knocked out whom. */
export function KnockoutBanner({ event, currentPlayerId, onComplete }: KnockoutBannerProps) {
  useEffect(() => {
    // The event is not a dependency, so a new one does not restart the timer by itself. The parent
    // mounts a fresh banner for each eliminated player through its key.
    const end = setTimeout(onComplete, SHOWN_MS)
    return () => clearTimeout(end)
  }, [onComplete])

  const { eliminatorPlayerName: hunter, eliminatedPlayerName: gone, bountyAmount } = event
  // False when nothing was paid, which passes through the && below and drops the prize line.
  const bounty = bountyAmount > 0 && `${formatNumber(bountyAmount)} 💎`
  // A null currentPlayerId equals neither id, so a visitor is an onlooker.
  const role =
    event.eliminatorPlayerId === currentPlayerId
      ? 'hunter'
      : event.eliminatedPlayerId === currentPlayerId
        ? 'gone'
        : 'onlooker'
  const told = {
    hunter: { title: 'НОКАУТ!', text: `Вы выбили ${gone}`, prize: bounty && `+${bounty}` },
    gone: { title: 'ВЫ ВЫБЫЛИ', text: `Вас выбил ${hunter}`, prize: null },
    onlooker: { title: null, text: `${hunter} выбил ${gone}`, prize: bounty && `Баунти: ${bounty}` },
  }[role]
  const Icon = role === 'hunter' ? Trophy : Skull
  return (
    <Portal>
      <div className={classes.banner} data-role={role} role="status">
        <Icon size={24} aria-hidden />
        <div className={classes.told}>
          {told.title && <b>{told.title}</b>}
          <p>{told.text}</p>
          {told.prize && <p>{told.prize}</p>}
        </div>
        {Array.from({ length: SPARKS }, (_, spark) => (
          <i
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
            key={spark}
            aria-hidden
            style={
              { '--after': `${spark / 10}s`, rotate: `${(spark * 137) % 360}deg` } as React.CSSProperties
            }
          />
        ))}
      </div>
    </Portal>
  )
}
