/** After so long without a key or a press the hands rest, and something may lie down over the page. */
const REST_MS = 700

const EDITABLE =
  'input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"]), textarea, [contenteditable]'

let count = 0
let lastAt = Number.NEGATIVE_INFINITY
let isTypingIn: Element | null = null
/** At which count those presses were made that are still being answered. */
const underway = new Set<{ at: number }>()

function note(event: Event) {
  count++
  lastAt = performance.now()
  const { key = '', ctrlKey, metaKey } = event as Partial<KeyboardEvent>
  const isText = (key.length === 1 && !ctrlKey && !metaKey) || key === 'Backspace' || key === 'Unidentified'
  isTypingIn = isText ? (event.target as Element).closest?.(EDITABLE) : null
}
for (const input of ['pointerdown', 'keydown']) globalThis.window?.addEventListener(input, note, true)

/** Somebody has pressed, and what comes of it may come late. The result says that it has come. */
export function notePress() {
  const press = { at: count }
  underway.add(press)
  return () => {
    underway.delete(press)
  }
}

/** It comes in answer to the key or press that is being handled right now. */
export const isAnswer = () => Boolean(globalThis.window?.event)

/** Somebody does other things by now than wait for what he has pressed. */
const hasGoneOn = () => [...underway].some(({ at }) => at < count)

/**
 * What asks for attention late waits until the hands rest: a question that came between two presses would take the second one.
 * At once where somebody has just pressed for it, or does nothing but wait.
 */
export async function whenAtRest() {
  if (isAnswer() || !hasGoneOn()) return
  for (;;) {
    const left = REST_MS - (performance.now() - lastAt)
    if (left <= 0) return
    await new Promise((rested) => setTimeout(rested, left))
  }
}

/** Somebody is typing there: his keys must not land in what has just opened. */
export const isTyping = () => isTypingIn !== null && isTypingIn === document.activeElement
