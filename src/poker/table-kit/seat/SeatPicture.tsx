/*
 * Shows a player's avatar, and for an opponent makes it a button that opens a popup. The state
 * lives in useResting: its handlers sit on the button, and the popup gets onPoint and close from
 * the same hook, so both share one timer.
 */
import { memo } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import type { SeatPosition } from '../places.ts'
import classes from './PlayerSeat.module.css'
import { useResting } from './use-resting.ts'

const PlayerHudPopup = optional(async () => (await import('../hud/PlayerHudPopup.tsx')).PlayerHudPopup)

interface SeatPictureProps {
  playerId: string
  name: string
  avatarUrl?: string | null
  position: SeatPosition
  isHero: boolean
}

/**
 * The popup opens towards the middle: x 20 gives 'right', x 80 'left'. From 40 to 60 the height
 * decides, so y 10 gives 'bottom'.
 */
function sideOf({ x, y }: SeatPosition) {
  if (x < 40) return 'right'
  if (x > 60) return 'left'
  return y < 50 ? 'bottom' : 'top'
}

/** A player's picture. Of an opponent it tells how he plays. */
export const SeatPicture = memo(function SeatPicture(props: SeatPictureProps) {
  const { playerId, name, avatarUrl, position, isHero } = props
  const { isOpen, close, onPoint, handlers } = useResting()
  const picture = (
    <PlayerAvatar
      player={{ id: playerId, name, avatar_url: avatarUrl ?? null }}
      size="calc(56 * var(--u))"
      drawn
    />
  )
  // Returns only after useResting, because hooks must run in the same order at each render.
  if (isHero) return <span className={classes.picture}>{picture}</span>
  return (
    <>
      <button type="button" className={classes.picture} aria-label={`Как играет ${name}`} {...handlers}>
        {picture}
      </button>
      {isOpen && (
        <PlayerHudPopup playerId={playerId} position={sideOf(position)} onPoint={onPoint} onClose={close}>
          <span className={classes.anchor} />
        </PlayerHudPopup>
      )}
    </>
  )
})
