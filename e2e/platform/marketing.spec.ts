/*
 * Takes one phone-sized touch browser from the landing page, through the demo pages, to a newly
 * founded club. A single page object carries the whole journey, so each stage starts where the one
 * before it ended. Between signing up and naming the club stands the letter, looked up by the same
 * email that was typed into the form.
 */
import { openLetter, submitSignUp } from '../accounts.ts'
import { expect, PHONE, test } from '../test.ts'

test('a club’s owner looks round on his phone, and founds his club', async ({ browser, request }) => {
  const page = await browser.newPage({ ...PHONE, hasTouch: true, isMobile: true })
  await page.goto('/')
  await page.getByRole('button', { name: 'TV экран' }).click()
  const tile = page.getByRole('button', { name: /Внешний таймер — Перерыв/ })
  await tile.click()
  const picture = page.getByRole('dialog')
  await expect(picture.getByText('Внешний таймер — Перерыв')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(picture).toBeHidden()
  await expect(tile).toBeFocused()

  await page.getByRole('link', { name: 'Демо' }).click()
  // The locator is looked up afresh on each page. On the last page nothing lies ahead, so its last
  // link is the one back to Mini App.
  const onwards = page.getByRole('navigation', { name: 'Соседние страницы' }).getByRole('link').last()
  for (const [title, next] of [
    ['Турнирный таймер', 'Рассадка'],
    ['Система рассадки', 'Лобби'],
    ['Мобильное лобби', 'Рейтинг RPS'],
    ['Рейтинг RPS', 'Mini App'],
    ['Telegram Mini App & PWA', 'Внешний экран'],
    ['Внешний экран для TV', 'Mini App'],
  ] as const) {
    await expect(page.getByRole('heading', { level: 1, name: title })).toBeVisible()
    await expect(page).toHaveTitle(`${title} — Tavrello`)
    await expect(onwards).toHaveText(next)
    // Clicking on the last page would lead back, and the sign-up link below is to be pressed from
    // here.
    if (title !== 'Внешний экран для TV') await onwards.click()
  }

  // The clock's milliseconds keep the email and the names from meeting those of an earlier run.
  const mark = Date.now()
  const email = `founder${mark}@example.com`
  await page.getByRole('link', { name: 'Попробовать бесплатно' }).click()
  await submitSignUp(page, `Хозяин ${mark}`, email, 'long-password')
  await openLetter(page, request, email)
  await page.getByLabel('Название клуба').fill(`Клуб ${mark}`)
  await page.getByRole('button', { name: 'Создать клуб', exact: true }).click()
  await expect(page.getByRole('heading', { level: 1, name: `Клуб ${mark}` })).toBeVisible()
})
