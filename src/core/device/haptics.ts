type HapticKind = 'light' | 'medium' | 'heavy' | 'error'

/** Milliseconds on, off, on… for devices that only vibrate. */
const VIBRATIONS: Record<HapticKind, number | number[]> = {
  light: 25,
  medium: 55,
  heavy: [75, 25, 75],
  error: [100, 50, 100, 50, 200],
}

let feel = (kind: HapticKind) => {
  navigator.vibrate?.(VIBRATIONS[kind])
}

/** An app around the page may have finer touches to give than the browser. */
export function giveHapticsBy(app: typeof feel) {
  feel = app
}

/** A touch that can be felt, where the device has one to give. */
export const triggerHaptic = (kind: HapticKind = 'light') => feel(kind)
