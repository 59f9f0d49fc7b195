/** After so long without a key or a press the hands rest, and something may lie down over the page. */
const REST_MS = 700

const EDITABLE =
  'input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"]), textarea, [contenteditable]'

let count = 0
/** When something was pressed or let go last. */
let lastAt = Number.NEGATIVE_INFINITY
const noteTime = () => {
  lastAt = performance.now()
}
let isTypingIn: Element | null = null
/** At which count those presses were made that are still being answered. */
const underway = new Set<{ at: number }>()

function note(event: Event) {
  count++
  noteTime()
  const { key = '', ctrlKey, metaKey } = event as Partial<KeyboardEvent>
  const isText = (key.length === 1 && !ctrlKey && !metaKey) || key === 'Backspace' || key === 'Unidentified'
  isTypingIn = isText ? (event.target as Element).closest?.(EDITABLE) : null
}
for (const input of ['pointerdown', 'keydown']) globalThis.window?.addEventListener(input, note, true)
for (const end of ['pointerup', 'keyup']) globalThis.window?.addEventListener(end, noteTime, true)

/** Somebody has pressed, and what comes of it may come late. The result says that it has come. */
export function notePress() {
  const press = { at: count }
  underway.add(press)
  return () => {
    underway.delete(press)
  }
}

const BY_HAND = /^(key|pointer|mouse|touch|click|submit|input|change|popstate)/

/** It comes in answer to the key or press that is being handled right now. */
const isAnswer = () => BY_HAND.test(globalThis.window?.event?.type ?? '')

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

/** On a quick line the answer to a press is there before anybody presses once more for it. */
const SOON_MS = 300

/** What appears now may be answered by a key that was meant for something else. */
export const comesLate = () => performance.now() - lastAt > SOON_MS

/** Somebody is typing there: his keys must not land in what has just opened. */
export const isTyping = () => isTypingIn !== null && isTypingIn === document.activeElement
