/** How far a finger goes sideways to turn to the next table. */
const SWIPE_TABLE_THRESHOLD_PX = 50
/** How far it goes up or down to close the tables. */
const SWIPE_CLOSE_THRESHOLD_PX = 120
const DECIDED_AFTER_PX = 10

export type SwipeAxis = 'across' | 'along'

/** A swipe is sideways or upright from its first movement on, wherever the finger wanders later. */
export function decideAxis(axis: SwipeAxis | undefined, dx: number, dy: number): SwipeAxis | undefined {
  if (axis || Math.max(Math.abs(dx), Math.abs(dy)) <= DECIDED_AFTER_PX) return axis
  return Math.abs(dx) > Math.abs(dy) ? 'across' : 'along'
}

export function readSwipe(axis: SwipeAxis | undefined, dx: number, dy: number) {
  if (axis === 'across' && Math.abs(dx) > SWIPE_TABLE_THRESHOLD_PX) return dx < 0 ? 'next' : 'previous'
  if (axis === 'along' && Math.abs(dy) > SWIPE_CLOSE_THRESHOLD_PX) return 'close'
  return undefined
}
