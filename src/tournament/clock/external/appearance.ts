/** How near the end of the level is; a screen across the hall tells it by colour. */
type Urgency = 'calm' | 'warning' | 'late' | 'red' | 'critical'

export function urgencyOf(secondsLeft: number): Urgency {
  if (secondsLeft <= 10) return 'critical'
  if (secondsLeft <= 30) return 'red'
  if (secondsLeft <= 60) return 'late'
  return secondsLeft <= 300 ? 'warning' : 'calm'
}

export const SCALE_STEPS = [
  { label: 'FHD', scale: 1, fromWidth: 0 },
  { label: '2K', scale: 1.15, fromWidth: 2560 },
  { label: '4K', scale: 1.35, fromWidth: 3840 },
] as const

/** The step that suits a screen of so many device pixels. */
export const openingStep = (width: number) =>
  SCALE_STEPS.findLast(({ fromWidth }) => width >= fromWidth) ?? SCALE_STEPS[0]

/** The dark screen's colour by the share of levels played: from a cool blue over green and olive to a dark red. */
export function nightSky(progress: number) {
  if (progress < 0.3) return { hue: 220, saturation: 10, lightness: 6 }
  if (progress < 0.6) return { hue: 210 - (progress - 0.3) * 200, saturation: 12, lightness: 6 }
  if (progress < 0.85) return { hue: 150 - (progress - 0.6) * 400, saturation: 14, lightness: 6 }
  return { hue: 15, saturation: 14, lightness: 5 }
}

/** 3ч 05м */
export function playTimeText(ms: number): string {
  const minutes = Math.floor(Math.max(0, ms) / 60_000)
  return `${Math.floor(minutes / 60)}ч ${String(minutes % 60).padStart(2, '0')}м`
}
