import { test as base } from '@playwright/test'

export * from '@playwright/test'

/**
 * The application takes two taps at one place within half a second for one, and the roads press faster than people.
 * So their taps have a clock of their own: each comes a second after the one before, and only those of a double
 * click follow each other as quickly as a nervous finger's, however busy the machine is.
 */
function tapLikePeople() {
  let now = 0
  const setTime = (tap: MouseEvent) => {
    now += tap.detail > 1 ? 200 : 1000
    Object.defineProperty(tap, 'timeStamp', { value: now })
  }
  addEventListener('click', setTime, true)
}

export const test = base.extend<{ closing: undefined }, { tapping: undefined }>({
  tapping: [
    async ({ browser }, use) => {
      const open = browser.newContext.bind(browser)
      browser.newContext = async (options) => {
        const context = await open(options)
        await context.addInitScript(tapLikePeople)
        return context
      }
      await use(undefined)
    },
    { auto: true, scope: 'worker' },
  ],
  /** Windows that a road has opened would stay, and go on following what all others do. */
  closing: [
    async ({ browser }, use) => {
      await use(undefined)
      await Promise.all(browser.contexts().map((context) => context.close()))
    },
    { auto: true },
  ],
})
