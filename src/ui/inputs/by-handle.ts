import type { TouchEvent } from 'react'
import { decideAxis } from '../scrolling/axis.ts'
import classes from './by-handle.module.css'

/** On a handle, until it is known whether it pulls or scrolls. */
let finger: { handle: Element; x: number; y: number } | undefined

/**
 * For sliders on whatever scrolls: a finger changes the value only by pulling the handle sideways. The kit would take
 * every touch of a slider, and near it, for a new value.
 *
 *     <Slider {...byHandle} value={volume} onChange={setVolume} />
 */
export const byHandle = {
  classNames: { root: classes.slider, thumb: classes.handle },
  onTouchStartCapture(event: TouchEvent) {
    // The kit doesn't hear of it.
    event.stopPropagation()
    const handle = (event.target as Element).closest(`.${classes.handle}`)
    const touch = event.touches[0]
    finger = handle && touch ? { handle, x: touch.clientX, y: touch.clientY } : undefined
  },
  onTouchMove({ changedTouches }: TouchEvent) {
    const touch = changedTouches[0]
    if (!finger || !touch) return
    const { clientX, clientY } = touch
    const axis = decideAxis(undefined, clientX - finger.x, clientY - finger.y)
    if (!axis) return
    // As a mouse would take it; from then on the kit follows the finger by itself.
    if (axis === 'across')
      finger.handle.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, clientX, clientY }))
    finger = undefined
  },
  /** A tap would come as a mouse's, too. */
  onTouchEnd: (event: TouchEvent) => event.cancelable && event.preventDefault(),
}
