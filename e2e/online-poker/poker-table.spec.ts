/*
 * Checks two smaller poker pages: the calibration of seats, which an administrator saves for
 * everybody, and the engine that a player reaches from his profile. Neither test plays at a live
 * table. The first needs two separate visitors, the second a single page.
 */
import { signIn } from '../accounts.ts'
import { expect, test } from '../test.ts'

test('a seat that an administrator moves stands there for everybody', async ({ browser }) => {
  // Each page has a browser context of its own, so the visitor shares no local storage with the
  // administrator. The new position can reach him through the server alone.
  const [admin, visitor] = await Promise.all([browser.newPage(), browser.newPage()])
  await signIn(admin, 'admin@tavrello.local')
  await admin.goto('/vovivudu?tab=online-poker')
  await admin.getByRole('button', { name: 'Калибровка' }).click()
  await admin.getByRole('button', { name: '9', exact: true }).click()
  await admin.getByRole('button', { name: 'Seat 1', exact: true }).click()
  await admin.getByRole('textbox', { name: 'X (горизонталь)' }).fill('30')
  await admin.getByRole('button', { name: 'Сохранить' }).click()
  // The visitor opens his page after this message, or he might load the old position.
  await expect(admin.getByText('Сохранено локально и синхронизировано с сервером')).toBeVisible()
  await visitor.goto('/poker-demo')
  await expect(visitor.locator('[data-seat="1"]')).toHaveAttribute('style', /left: 30%/)
})

test('from his profile a player comes to the cards and deals them to the end', async ({ page }) => {
  await signIn(page, 'player@tavrello.local')
  await page.goto('/profile')
  await page.getByRole('link', { name: 'Покерный движок' }).click()
  // The order is that of a hand, and each press waits until its button can be used.
  for (const step of ['Новая игра', 'Флоп', 'Тёрн', 'Ривер', 'Вскрытие'])
    await page.getByRole('button', { name: step, exact: true }).click()
  await expect(page.getByText('Победитель').first()).toBeVisible()
  await expect(page.getByText('Карт в колоде: 36')).toBeVisible()
})
