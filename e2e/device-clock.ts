import type { Page } from '@playwright/test'

declare global {
  interface Window {
    device: { aheadMs: number; sleptMs: number }
  }
}

/**
 * Gives a page's device a clock of its own, ahead of the true time by so much. `setClock` puts it right or wrong while the
 * page is open, and `sleep` lets the clock that nobody can set stand still, as it does on a laptop that is shut.
 */
export async function giveClock(page: Page, aheadMs: number) {
  await page.addInitScript((aheadMs) => {
    const device = { aheadMs, sleptMs: 0 }
    const { now } = Date
    const passed = performance.now.bind(performance)
    window.device = device
    performance.now = () => passed() - device.sleptMs
    window.Date = new Proxy(Date, {
      construct: (date, given) => Reflect.construct(date, given.length ? given : [now() + device.aheadMs]),
      apply: () => new Date().toString(),
      get: (date, name) => (name === 'now' ? () => now() + device.aheadMs : Reflect.get(date, name)),
    })
  }, aheadMs)
  return {
    setClock: (aheadMs: number) =>
      page.evaluate((aheadMs) => {
        window.device.aheadMs = aheadMs
      }, aheadMs),
  }
}
