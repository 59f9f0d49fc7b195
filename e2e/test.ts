import { test as base } from '@playwright/test'

export * from '@playwright/test'

/** Windows that a road has opened would stay, and go on following what all others do. */
export const test = base.extend<{ closing: undefined }>({
  closing: [
    async ({ browser }, use) => {
      await use(undefined)
      await Promise.all(browser.contexts().map((context) => context.close()))
    },
    { auto: true },
  ],
})
