/*
 * Turns a tablet by swapping the width and height of the viewport while a page is open. What is
 * typed, where the page stands and the order of its parts are then compared with what they were or
 * should be. The first test shares one helper among three pages.
 */
import { arrive, signIn } from '../accounts.ts'
import { expect, type Page, test } from '../test.ts'

const UPRIGHT = { width: 820, height: 1180 }
const LYING = { width: 1180, height: 820 }

test.use({ viewport: UPRIGHT })

/**
 * The field is found once by its label, but looked up anew after each turn, so a field that was
 * built again would show up empty or without focus.
 */
async function typeAndTurn(page: Page, label: string) {
  const field = page.getByRole('textbox', { name: label })
  await field.fill('Кто-то')
  for (const size of [LYING, UPRIGHT]) {
    await page.setViewportSize(size)
    await expect(field).toHaveValue('Кто-то')
    // With the focus its keyboard would go, too.
    await expect(field).toBeFocused()
  }
}

test('whoever turns his tablet goes on typing in the same field', async ({ page }) => {
  await page.goto('/online-poker')
  await typeAndTurn(page, 'Ваше имя')
  await signIn(page, 'player@tavrello.local')
  for (const address of ['/profile', '/?subdomain=polnoch&tab=profile']) {
    await page.goto(address)
    await page.getByRole('button', { name: 'Изменить имя' }).click()
    await typeAndTurn(page, 'Имя')
  }
})

test('what stood in the middle of a turned screen stays there', async ({ page }) => {
  await signIn(page, 'player@tavrello.local')
  await page.goto('/?subdomain=polnoch&tab=about')
  const mission = page.getByRole('heading', { name: 'Миссия' })
  // Centring puts the heading's top half its height above the middle: at 40 pixels tall in a
  // window of 1180 it stands at 570, 20 from 590. The limit of 60 leaves room for that.
  await mission.evaluate((part) => part.scrollIntoView({ block: 'center' }))
  const fromMiddle = () =>
    mission.evaluate((part) => Math.abs(part.getBoundingClientRect().top - innerHeight / 2))
  // The page notes its place once it stands still.
  await page.waitForTimeout(1000)
  for (const size of [LYING, UPRIGHT]) {
    await page.setViewportSize(size)
    await expect.poll(fromMiddle).toBeLessThan(60)
  }
})

test('a turned profile is whole, and keyboards and screen readers follow the eye', async ({
  browser,
  request,
}) => {
  const { page } = await arrive(browser, request, `Новенький ${Date.now()}`, '/profile', { viewport: LYING })
  const parts = page.getByRole('heading', { name: /^(Алмазы|Нет входов|Мои турниры|Вход в аккаунт)/ })
  await page.getByRole('heading', { name: 'Алмазы' }).scrollIntoViewIfNeeded()
  // A list given to toHaveText is matched by number and by order in the document, so this checks
  // the order that screen readers meet, not where things are painted.
  await expect(parts).toHaveText([/Мои турниры/, /Алмазы/, /Нет входов/, /Вход/])
  await page.setViewportSize(UPRIGHT)
  await expect(parts).toHaveText([/Алмазы/, /Нет входов/, /Мои турниры/, /Вход/])
})
