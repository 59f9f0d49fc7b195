/*
 * Checks on a small touch screen that fingers scroll, press and slide as people expect. The
 * gestures go to the browser as raw touch events, so the browser itself decides between a scroll
 * and a press, and the tests look at the outcome: the scroll position, a pressed state, a slider's
 * value or an open dialog. The last test taps where a button and the returning navigation could
 * compete for the same spot.
 */
import { arrive, signIn } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { expect, type Locator, type Page, test } from '../test.ts'

test.use({ viewport: { width: 390, height: 664 }, hasTouch: true, isMobile: true })

/** Touches the middle of something and goes on from there. Whether that scrolls or presses is up to the browser. */
async function touch(page: Page, start: Locator, across: number, down: number) {
  // Playwright's own touchscreen can tap but not drag, so the events go through a DevTools
  // session, which needs Chromium.
  const finger = await page.context().newCDPSession(page)
  const { x, y, width, height } = (await start.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  // Gives the point at a fraction of the way: with 15 across and 150 down, 0.5 lies 7.5 right of
  // and 75 below the middle.
  const at = (part: number) => [{ x: x + width / 2 + across * part, y: y + height / 2 + down * part }]
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  // Ten steps from 0.1 to about 1. The bound of 1.05 leaves room for rounding errors in the sum
  // and still stops before 1.1.
  for (let part = 0.1; part < 1.05; part += 0.1)
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(part) })
  // It rests, or the page would go on by itself.
  await page.waitForTimeout(100)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(1.01) })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test('a thumb scrolls wherever it begins, and changes nothing', async ({ page }) => {
  // A finger moving down by 150 scrolls the page up, so scrollY has to fall by more than 100; the
  // rest is allowance for what the browser swallows before it scrolls. The page must have that
  // much above the element.
  const scrollFrom = async (start: Locator) => {
    await start.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    const before = await page.evaluate(() => scrollY)
    await touch(page, start, 15, 150)
    await expect.poll(() => page.evaluate(() => scrollY)).toBeLessThan(before - 100)
  }
  await page.goto('/map?mode=aggregator')
  await scrollFrom(page.locator('.leaflet-container'))
  await scrollFrom(page.getByRole('button', { name: 'Бастион' }).last())

  await page.goto('/auth?way=register')
  const eye = page.getByRole('button', { name: 'Показать' })
  await scrollFrom(eye)
  await expect(eye).toHaveAttribute('aria-pressed', 'false')
  // The tap shows that the button does work, so its unchanged state after the scroll was no
  // accident.
  await eye.tap()
  await expect(eye).toHaveAttribute('aria-pressed', 'true')

  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=voice')
  await page.getByRole('tab', { name: 'Настройки' }).tap()
  const volume = page.getByRole('slider', { name: /Громкость/ })
  await scrollFrom(volume)
  await expect(volume).toHaveAttribute('aria-valuenow', '80')
  // Nearly level this time, so the slider takes it: 300 to the left of the middle is past the left
  // end, which gives 0.
  await touch(page, volume, -300, 15)
  await expect(volume).toHaveAttribute('aria-valuenow', '0')
})

test('a press that slips still opens a card that can be pulled aside', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const name = `Скользкий ${Date.now()}`
  const { id } = await publishTournament(backend, name, { clan_id: null })
  const { page } = await arrive(browser, request, name, '/profile')
  const [player] = await backend.read(`players?select=id&name=eq.${name}`)
  await backend.write('rpc/register_tournament_safe', { p_tournament_id: id, p_player_id: player.id })
  await page.goto('/?mode=aggregator')
  const card = page.getByRole('button', { name: /^Зарегистрирован/ })
  await card.scrollIntoViewIfNeeded()
  // Moves 8 across and 3 down before letting go, little enough that it must still count as a
  // press.
  await touch(page, card, 8, 3)
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a press that ends the typing meets the button below the field, not the navigation', async ({
  page,
}) => {
  await page.goto('/online-poker')
  await page.getByLabel('Ваше имя').tap()
  // An open keyboard leaves as much.
  await page.setViewportSize({ width: 390, height: 330 })
  await page.getByLabel('Ваше имя').fill('Гость')
  const navigation = page.getByRole('navigation', { name: 'Навигация' })
  await expect(navigation).toBeHidden()
  const { y = 0, height = 0 } =
    (await page.getByRole('button', { name: 'Начать играть' }).boundingBox()) ?? {}
  // Aims 5 above the lower edge of the button, or of the screen if the button reaches beyond it:
  // with y 300 and height 48 that is 325, where a navigation at the bottom would be.
  await page.touchscreen.tap(60, Math.min(y + height, 330) - 5)
  await expect(page.getByText('Satellite Tournaments')).toBeVisible()
  await expect(navigation).toBeVisible()
})
