type HapticKind = 'light' | 'medium' | 'heavy' | 'error'

interface HapticFeedback {
  impactOccurred(style: string): void
  notificationOccurred(type: string): void
}

/** Milliseconds on, off, on… for devices that only vibrate. */
const VIBRATIONS: Record<HapticKind, number | number[]> = {
  light: 25,
  medium: 55,
  heavy: [75, 25, 75],
  error: [100, 50, 100, 50, 200],
}

/** A touch that can be felt, where the device has one to give. */
export function triggerHaptic(kind: HapticKind = 'light') {
  const { Telegram } = window as { Telegram?: { WebApp?: { HapticFeedback?: HapticFeedback } } }
  const feedback = Telegram?.WebApp?.HapticFeedback
  try {
    if (feedback) {
      if (kind === 'error') feedback.notificationOccurred('error')
      else feedback.impactOccurred(kind)
      return
    }
  } catch {
    // Older Telegram versions refuse the call; the device itself may still vibrate.
  }
  navigator.vibrate?.(VIBRATIONS[kind])
}
