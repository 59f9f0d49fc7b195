const WIDEST_PX = 80
/** A card that was pulled further than this shows its action. */
const SHOWS_AFTER_PX = 60
const SHOWN_PX = 72
/** A finger that presses may slip by so much. */
export const SLIP_PX = 10

/** Where a card may be pulled to, and where it comes to rest. */
export const PULL_RANGE = { left: -WIDEST_PX, right: 0 }
export const restAfterPull = (x: number) => (x < -SHOWS_AFTER_PX ? -SHOWN_PX : 0)
