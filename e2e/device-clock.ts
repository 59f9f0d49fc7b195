import type { Page } from '@playwright/test'

declare global {
  interface Window {
    device: { aheadMs: number; sleptMs: number }
  }
}

/** Keeps over a reload how far the device's clock is ahead. */
const AHEAD = 'device_clock_ahead'

/**
 * Gives a page's device a clock of its own, so far ahead of the true time. Somebody may put it right or wrong while the page
 * is open, and in `sleep` the clock that nobody can set stands still, as on a laptop that is shut.
 */
export async function giveClock(page: Page, aheadMs: number) {
  await page.addInitScript(
    ([name, aheadAtFirst]) => {
      const device = { aheadMs: Number(sessionStorage.getItem(name) ?? aheadAtFirst), sleptMs: 0 }
      const { now } = Date
      const passed = performance.now.bind(performance)
      window.device = device
      performance.now = () => passed() - device.sleptMs
      window.Date = new Proxy(Date, {
        construct: (date, given) => Reflect.construct(date, given.length ? given : [now() + device.aheadMs]),
        get: (date, name) => (name === 'now' ? () => now() + device.aheadMs : Reflect.get(date, name)),
      })
    },
    [AHEAD, aheadMs] as const,
  )
  return {
    set: (aheadMs: number) =>
      page.evaluate(
        ([name, aheadMs]) => {
          sessionStorage.setItem(name, String(aheadMs))
          window.device.aheadMs = aheadMs
        },
        [AHEAD, aheadMs] as const,
      ),
    /** The page stands still for so long, with all its timers. */
    sleep: (ms: number) =>
      page.evaluate((ms) => {
        const wakesAt = Date.now() + ms
        while (Date.now() < wakesAt);
        window.device.sleptMs += ms
      }, ms),
  }
}
