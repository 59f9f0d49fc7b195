/*
 * Cuts requests off in the browser to see how the application bears a part that does not load. A
 * route set after the page has opened touches only what is fetched later, so the page itself
 * stands while one piece of it fails. Lifting the routes plays the part of the server coming back.
 */
import { signIn } from '../accounts.ts'
import { expect, test } from '../test.ts'

test('a missing ornament takes nothing that was typed; a tab that nobody serves opens by itself when somebody does', async ({
  page,
}) => {
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=settings')
  const text = page.getByLabel('Описание', { exact: true })
  const stored = await text.inputValue()
  await page.route(/SidebarHint/, (route) => route.abort())
  await text.fill('Ещё не сохранено')
  // The wait begins before the click, since a failure that came first would be missed.
  const missed = page.waitForEvent('requestfailed')
  await page.getByRole('button', { name: 'Свернуть меню' }).click()
  await missed
  await expect(text).toHaveValue('Ещё не сохранено')
  await text.fill(stored)

  await page.route('**', (route) => route.abort())
  await page.getByRole('button', { name: 'Аудит' }).click()
  await expect(page.getByText('Нет связи с сервером')).toBeVisible()
  // Nothing is pressed after this, so the heading can come only from the page trying again by
  // itself.
  await page.unrouteAll()
  await expect(page.getByRole('heading', { name: 'Аудит' })).toBeVisible()
})

test('a dialog that nobody serves leaves the page as it is, and opens when it is pressed again', async ({
  page,
}) => {
  await signIn(page, 'player@tavrello.local')
  await page.goto('/clans?mode=aggregator')
  await page.route(/ClubPreviewPanel/, (route) => route.abort())
  const club = page.getByRole('article').filter({ hasText: 'Полночь' }).first()
  await club.getByRole('heading').click()
  await expect(page.getByText('Не открылось')).toBeVisible()
  // Here, unlike the tab above, a second press is what opens it.
  await page.unrouteAll()
  await club.getByRole('heading').click()
  await expect(page.getByRole('dialog', { name: 'Полночь' })).toBeVisible()
})
