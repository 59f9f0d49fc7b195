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
  const missed = page.waitForEvent('requestfailed')
  await page.getByRole('button', { name: 'Свернуть меню' }).click()
  await missed
  await expect(text).toHaveValue('Ещё не сохранено')
  await text.fill(stored)

  await page.route('**', (route) => route.abort())
  await page.getByRole('button', { name: 'Аудит' }).click()
  await expect(page.getByText('Нет связи с сервером')).toBeVisible()
  await page.unrouteAll()
  await expect(page.getByRole('heading', { name: 'Аудит' })).toBeVisible()
})
