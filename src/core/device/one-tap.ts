/** Taps that follow each other faster are one: a finger that bounces, a key that is held down. */
const ONE_TAP_MS = 500
/** How far a finger strays between the two; neighbouring buttons lie further apart. */
const SAME_PLACE_PX = 30

interface Place {
  x: number
  y: number
}

export interface Tap extends Place {
  at: number
  /** What it hits: a button, or whatever lies there. */
  control: unknown
  /** A stepper, where each tap counts however fast they come. */
  isStepper?: boolean
}

/**
 * Whether a tap only repeats the one before. It does so, too, when the page has moved in the meantime and
 * something else lies under the finger: the button of the next person, or that of a dialog.
 */
export function isRepeated(tap: Tap, before: Tap | undefined): boolean {
  if (!before || tap.at - before.at >= ONE_TAP_MS) return false
  if (tap.control === before.control) return !tap.isStepper
  return Math.hypot(tap.x - before.x, tap.y - before.y) < SAME_PLACE_PX
}

const CONTROLS = 'a, button, input, select, textarea, summary, [role="button"], [role="option"]'
const PRESSING_KEYS = new Set(['Enter', ' '])

/** Keys and screen readers press without a finger: what they press stands for its place. */
function placeOf(event: MouseEvent, control: Element): Place {
  if (event.detail) return { x: event.clientX, y: event.clientY }
  const { x, y, width, height } = control.getBoundingClientRect()
  return { x: x + width / 2, y: y + height / 2 }
}

/**
 * Two taps within half a second are one, on everything in the product that can be pressed. Steppers, which are
 * rightly pressed fast, say so on themselves or on what holds them: `<ActionIcon data-stepper …>`.
 */
export function joinRepeatedTaps() {
  let last: Tap | undefined

  const take = (event: MouseEvent) => {
    // Scripts press on purpose.
    if (!event.isTrusted || !(event.target instanceof Element)) return
    const { target } = event
    const labelled = target.closest('label')?.control
    // The browser passes this tap on to the field itself.
    if (labelled && !labelled.contains(target)) return
    const control = target.closest(CONTROLS) ?? target
    const isStepper = control.closest('[data-stepper]') !== null
    const tap = { ...placeOf(event, control), at: event.timeStamp, control, isStepper }
    if (isRepeated(tap, last)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    last = tap
  }

  /** Whoever types or goes elsewhere with the keyboard in between means the next press anew. */
  const forget = () => {
    last = undefined
  }
  addEventListener('click', take, true)
  addEventListener('keydown', ({ key }) => PRESSING_KEYS.has(key) || forget(), true)
  addEventListener('input', ({ target }) => target === last?.control || forget(), true)
}
