/** Taps that follow each other faster are one: a finger that bounces, a key that is held down. */
const ONE_TAP_MS = 500
/** How far a finger strays between the two; neighbouring buttons lie further apart. */
const SAME_PLACE_PX = 30

export interface Tap {
  at: number
  /** Missing where a key or a screen reader has pressed: it presses whatever the page has put the focus on. */
  place?: { x: number; y: number }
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
  const [here, there] = [tap.place, before.place]
  // Who has pressed a key here and presses elsewhere with his finger means both.
  if (!here || !there) return here === there
  return Math.hypot(here.x - there.x, here.y - there.y) < SAME_PLACE_PX
}

const CONTROLS = 'a, button, input, select, textarea, summary, [role="button"], [role="option"]'
const PRESSING_KEYS = new Set(['Enter', ' '])

const placeOf = ({ detail, clientX, clientY }: MouseEvent): Tap['place'] =>
  detail ? { x: clientX, y: clientY } : undefined

function tapOf(event: MouseEvent, target: Element, place = placeOf(event)): Tap {
  const control = target.closest(CONTROLS) ?? target
  return { at: event.timeStamp, place, control, isStepper: control.closest('[data-stepper]') !== null }
}

/**
 * Two taps within half a second are one, on everything in the product that can be pressed. Steppers, which are
 * rightly pressed fast, say so on themselves or on what holds them: `<ActionIcon data-stepper …>`.
 */
export function joinRepeatedTaps() {
  let last: Tap | undefined
  /** Where the label of a field was hit: the browser presses the field in its stead. */
  let onLabel: Tap['place']

  const take = (event: MouseEvent) => {
    // A script's click is never an accidental second tap.
    if (!event.isTrusted || !(event.target instanceof Element)) return
    const { target } = event
    const labelled = target.closest('label')?.control
    if (labelled && !labelled.contains(target)) {
      onLabel = placeOf(event)
      return
    }
    const tap = tapOf(event, target, onLabel)
    onLabel = undefined
    if (isRepeated(tap, last)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    last = tap
  }

  /** A field that has come under the finger would get the focus before the click, and with it a keyboard or a list. */
  const keepFocus = (event: MouseEvent) => {
    if (!(event.target instanceof Element)) return
    const tap = tapOf(event, event.target)
    if (tap.control !== last?.control && isRepeated(tap, last)) event.preventDefault()
  }

  /** Whoever types or goes elsewhere with the keyboard in between means the next press anew. */
  const forget = () => {
    last = undefined
  }
  addEventListener('mousedown', keepFocus, true)
  addEventListener('click', take, true)
  addEventListener('keydown', ({ key }) => PRESSING_KEYS.has(key) || forget(), true)
  addEventListener('input', ({ target }) => target === last?.control || forget(), true)
}
