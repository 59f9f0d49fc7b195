/*
 * Checks which way of installing is chosen for a browser, and how long a closed card stays away.
 */
import { expect, it } from 'vitest'
import { detectInstallPlatform, isDismissed } from './install-platform.ts'

/**
 * The cases that share this beginning differ by what follows it or by touch points alone: the same
 * Safari text gives `ios` with 5 and `mac-safari` with 0.
 */
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15'

it.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_0) Safari/604.1', 'iPhone', 5, 'ios'],
  [`${MAC} Version/18.0 Safari/605.1.15`, 'MacIntel', 5, 'ios'],
  [`${MAC} Version/18.0 Safari/605.1.15`, 'MacIntel', 0, 'mac-safari'],
  [`${MAC} Chrome/130.0 Safari/537.36`, 'MacIntel', 0, 'chrome'],
  ['Mozilla/5.0 (Linux; Android 14) Chrome/130.0 YaBrowser/24.10 Mobile Safari/537.36', 'Linux', 5, 'yandex'],
])('%s on %s with %i fingers installs like %s', (userAgent, platform, maxTouchPoints, kind) => {
  expect(detectInstallPlatform({ userAgent, platform, maxTouchPoints })).toBe(kind)
})

it('stays away for a day', () => {
  const now = 1e12
  const hoursAgo = (hours: number) => String(now - hours * 3_600_000)
  // 23 hours is under the limit of 24 and 25 is over it. Both `x` and null parse to NaN, which
  // counts as never closed.
  expect([hoursAgo(23), hoursAgo(25), 'x', null].map((stored) => isDismissed(stored, now))).toEqual([
    true,
    false,
    false,
    false,
  ])
})
