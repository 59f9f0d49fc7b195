import type { Axis } from '@/ui/scrolling/axis.ts'

/** How far a finger goes sideways to turn to the next table. */
const SWIPE_TABLE_THRESHOLD_PX = 50
/** How far it goes up or down to close the tables. */
const SWIPE_CLOSE_THRESHOLD_PX = 120

export function readSwipe(axis: Axis | undefined, dx: number, dy: number) {
  if (axis === 'across' && Math.abs(dx) > SWIPE_TABLE_THRESHOLD_PX) return dx < 0 ? 'next' : 'previous'
  if (axis === 'along' && Math.abs(dy) > SWIPE_CLOSE_THRESHOLD_PX) return 'close'
  return undefined
}
