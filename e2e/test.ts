import { test as base } from '@playwright/test'
import { openLine } from './line.ts'

export * from '@playwright/test'

export const PHONE = { viewport: { width: 390, height: 844 } }

/** What somebody types as the start of a tournament. */
export const IN_A_MONTH = `${new Date(Date.now() + 30 * 86_400_000).toISOString().slice(0, 10)}T19:00`

/** Nobody waits for the greeting, which each new tab shows once. */
const skipGreeting = () => sessionStorage.setItem('brennick_visited', '1')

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

export const test = base.extend<{ closing: undefined }, { isGreeted: boolean; people: undefined }>({
  /** For roads that begin as a first visit does. */
  isGreeted: [false, { option: true, scope: 'worker' }],
  people: [
    async ({ browser, isGreeted }, use) => {
      const open = browser.newContext.bind(browser)
      // Any road can be tried as from a cellar: SLOW_LINE=on npx playwright test FILE
      const line = process.env.SLOW_LINE ? await openLine() : undefined
      line?.slowDown()
      browser.newContext = async (options) => {
        const context = await open(line ? { baseURL: line.url, ...options } : options)
        await context.addInitScript(tapLikePeople)
        if (!isGreeted) await context.addInitScript(skipGreeting)
        return context
      }
      await use(undefined)
      line?.close()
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
