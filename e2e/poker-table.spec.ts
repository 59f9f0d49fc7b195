/*
 * Moves a seat of the poker table as an administrator and looks at it as a player in another
 * window, then plays a hand there to its end. The windows share no storage, so the new place can
 * reach the player only through the server.
 */
import { expect, test } from '@playwright/test'
import { signIn } from './director.ts'

test('a seat that an administrator moves stands there for everybody who comes to the table', async ({
  browser,
}) => {
  const openWindow = async () => (await browser.newContext({ reducedMotion: 'reduce' })).newPage()
  const [admin, player] = await Promise.all([openWindow(), openWindow()])
  await signIn(admin, 'admin@tavrello.local')
  await admin.goto('/vovivudu?tab=online-poker')
  await admin.getByRole('button', { name: '9', exact: true }).click()
  await admin.getByRole('button', { name: 'Seat 1', exact: true }).click()
  await admin.getByRole('textbox', { name: 'X (горизонталь)' }).fill('30')
  await admin.getByRole('button', { name: 'Сохранить' }).click()
  // Waited for before the player comes, as a save that is still under way would leave him the old
  // place.
  await expect(admin.getByText('Сохранено локально и синхронизировано с сервером')).toBeVisible()

  await signIn(player, 'player@tavrello.local')
  await player.goto('/profile')
  await player.getByRole('link', { name: 'Покерный движок' }).click()
  await expect(player.locator('[data-seat="1"]')).toHaveAttribute('style', /left: 30%/)

  // The order is that of a hand: each press brings the table to where the next button applies.
  for (const step of ['Новая игра', 'Флоп', 'Тёрн', 'Ривер', 'Вскрытие'])
    await player.getByRole('button', { name: step, exact: true }).click()
  await expect(player.getByText('Победитель').first()).toBeVisible()
  await expect(player.getByText('Карт в колоде: 36')).toBeVisible()
})
