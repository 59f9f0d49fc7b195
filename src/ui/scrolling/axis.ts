const DECIDED_AFTER_PX = 10

export type Axis = 'across' | 'along'

/** A finger goes sideways or upright from its first movement on, wherever it wanders later. */
export function decideAxis(axis: Axis | undefined, dx: number, dy: number): Axis | undefined {
  if (axis || Math.max(Math.abs(dx), Math.abs(dy)) <= DECIDED_AFTER_PX) return axis
  return Math.abs(dx) > Math.abs(dy) ? 'across' : 'along'
}
