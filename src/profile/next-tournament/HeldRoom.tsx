import { type ReactNode, useEffect, useRef } from 'react'
import { loadDeviceSettings, saveDeviceSettings } from '@/core/device/settings.ts'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import classes from './HeldRoom.module.css'

const KEY = 'held_rooms'
const NONE: Record<string, number> = {}

/** The name of the room that the player's next tournaments take, in one club or in all. */
export const roomOf = (clubId = 'all') => `next_${clubId}`

interface HeldRoomProps {
  /** Each name remembers a height of its own. */
  name: string
  /** It isn't known yet what there is to show. */
  isWaiting: boolean
  children?: ReactNode
}

/**
 * As high as it was last time on this device until its content is there: what stands below doesn't move. The first
 * time nobody knows how high that will be, and what stands below comes with it.
 */
export function HeldRoom({ name, isWaiting, children }: HeldRoomProps) {
  const room = useRef<HTMLDivElement>(null)
  const held = isWaiting ? loadDeviceSettings(KEY, NONE)[name] : undefined
  useEffect(() => {
    if (isWaiting || !room.current) return
    const { current } = room
    const watcher = new ResizeObserver(() => {
      const height = current.offsetHeight
      if (loadDeviceSettings(KEY, NONE)[name] === height) return
      try {
        saveDeviceSettings(KEY, NONE, { [name]: height })
      } catch {
        // Without storage the page moves once.
      }
    })
    watcher.observe(current)
    return () => watcher.disconnect()
  }, [isWaiting, name])
  const isNew = isWaiting && held === undefined
  return (
    <div
      ref={room}
      className={classes.room}
      data-held={held ? true : undefined}
      data-new={isNew || undefined}
      style={held ? { minHeight: held } : undefined}
    >
      {isNew ? <WaitingRows count={1} height="8rem" /> : children}
    </div>
  )
}
