import type { Locator, Page } from '@playwright/test'

/** From one key to the next, and on the way to a button that has been seen. */
const KEY_MS = 80
const PRESS_MS = 350

/** Hands that go on at their own pace: they press where they see a button, and don't wait until it or a field is ready. */
export async function takeHands(page: Page) {
  const keyboard = await page.context().newCDPSession(page)
  return {
    async press(target: Locator) {
      await target.scrollIntoViewIfNeeded()
      await page.waitForTimeout(PRESS_MS)
      const { x, y, width, height } = (await target.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
      await page.mouse.click(x + width / 2, y + height / 2, { delay: KEY_MS })
    },
    /** With a key for each letter, which Playwright leaves out where an American keyboard has none. */
    async type(text: string) {
      for (const key of text) {
        await keyboard.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text: key })
        await keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', key })
        await page.waitForTimeout(KEY_MS)
      }
    },
    async key(name: string) {
      await page.keyboard.press(name)
      await page.waitForTimeout(KEY_MS)
    },
  }
}
