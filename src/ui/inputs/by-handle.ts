import type { MouseEvent as Press, TouchEvent } from 'react'
import { type Axis, decideAxis } from '../scrolling/axis.ts'
import classes from './by-handle.module.css'

/** A fingertip is wider than a handle. */
const REACH_PX = 16

/** One that began at a handle. */
let finger: { x: number; y: number; axis?: Axis } | undefined

/** From then on the kit follows the mouse or finger by itself. */
const take = (slider: Element, { clientX, clientY }: { clientX: number; clientY: number }) =>
  slider
    .querySelector(`.${classes.track}`)
    ?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, clientX, clientY }))

/**
 * For sliders on whatever scrolls: a finger changes the value only by pulling a handle sideways. The kit would take
 * every touch of a slider, and near it, for a new value, so it hears of none before that.
 *
 *     <Slider {...byHandle} value={volume} onChange={setVolume} />
 */
export const byHandle = {
  classNames: { root: classes.slider, trackContainer: classes.track },
  onMouseDown(event: Press) {
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    take(event.currentTarget, event)
  },
  onTouchStart({ touches, currentTarget }: TouchEvent) {
    const { clientX: x = 0, clientY: y = 0 } = touches[0] ?? {}
    const isAtHandle = [...currentTarget.querySelectorAll('[role="slider"]')].some((handle) => {
      const { left, right } = handle.getBoundingClientRect()
      return x > left - REACH_PX && x < right + REACH_PX
    })
    finger = isAtHandle ? { x, y } : undefined
  },
  onTouchMove({ changedTouches, currentTarget }: TouchEvent) {
    const touch = changedTouches[0]
    if (!finger || finger.axis || !touch) return
    finger.axis = decideAxis(undefined, touch.clientX - finger.x, touch.clientY - finger.y)
    if (finger.axis === 'across') take(currentTarget, touch)
  },
  /** A tap would come as a mouse's, too. */
  onTouchEnd: (event: TouchEvent) => event.cancelable && event.preventDefault(),
}
