export type InstallPlatform = 'ios' | 'mac-safari' | 'yandex' | 'chrome'

type Browser = Pick<Navigator, 'userAgent' | 'platform' | 'maxTouchPoints'>

/** Which way this browser has of installing a page. */
export function detectInstallPlatform({
  userAgent,
  platform,
  maxTouchPoints,
}: Browser = navigator): InstallPlatform {
  // A tablet may present itself as a Mac.
  if (/iPad|iPhone|iPod/.test(userAgent) || (platform === 'MacIntel' && maxTouchPoints > 1)) return 'ios'
  if (/Macintosh/.test(userAgent) && /Safari/.test(userAgent) && !/Chrome|Chromium/.test(userAgent))
    return 'mac-safari'
  return /yabrowser/i.test(userAgent) ? 'yandex' : 'chrome'
}

const QUIET_HOURS = 24

/** A card that was closed stays away for a day. */
export function isDismissed(stored: string | null, now: number): boolean {
  const at = Number.parseInt(stored ?? '', 10)
  return !Number.isNaN(at) && (now - at) / 3_600_000 < QUIET_HOURS
}
