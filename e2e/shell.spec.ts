/*
 * Checks that the start page keeps up with changes made elsewhere and still opens without a
 * connection. In the first test a director publishes and withdraws a tournament while two
 * visitors' windows stand open; in the second the page is reloaded offline and has to show what it
 * read before.
 */
import { expect, type Page, test } from '@playwright/test'
import { readSettings } from '../backend/server/settings.ts'

const { backendAnonKey: apikey, demoPassword } = readSettings()
const email = 'admin@tavrello.local'
const name = 'Турнир из другого окна'

async function signIn(page: Page) {
  await page.goto('/auth')
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(demoPassword)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await expect(page).not.toHaveURL(/auth/)
}

test('a tournament that a director publishes appears before visitors without a reload', async ({
  browser,
  request,
}) => {
  test.setTimeout(120_000)
  const signedIn = await request.post('/auth/v1/token?grant_type=password', {
    headers: { apikey },
    data: { email, password: demoPassword },
  })
  const { access_token } = await signedIn.json()
  // Names no publication state, and the visitors must not see it until the director presses the
  // button.
  await request.post('/rest/v1/tournaments', {
    headers: { apikey, Authorization: `Bearer ${access_token}` },
    data: { name, start_time: new Date(Date.now() + 3600_000).toISOString() },
  })

  const openWindow = async () => (await browser.newContext()).newPage()
  const [director, visitor, player] = await Promise.all([openWindow(), openWindow(), openWindow()])
  await visitor.goto('/')
  await player.goto('/?mode=aggregator')
  for (const page of [visitor, player]) {
    // The heading shows that the page has been drawn; before that, a count of 0 would prove
    // nothing.
    await expect(page.getByRole('heading', { name: 'Скоро' })).toBeVisible({ timeout: 20_000 })
    await expect(page.getByText(name)).toHaveCount(0)
  }

  await signIn(director)
  await director.getByRole('link', { name: 'Открыть пульт директора' }).click()
  await director.getByRole('button', { name: 'Турниры' }).first().click()
  const card = director.getByRole('article').filter({ hasText: name })
  await card.getByRole('button', { name: 'Публикация' }).click()
  for (const page of [visitor, player]) await expect(page.getByText(name)).toBeVisible()

  // The same button has changed its name with the state, so pressing it again withdraws the
  // tournament from both windows.
  await card.getByRole('button', { name: 'Опубликован' }).click()
  for (const page of [visitor, player]) await expect(page.getByText(name)).toHaveCount(0)
})

test('a reload without a connection still opens the application, with what was last read', async ({
  context,
  page,
}) => {
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Скоро' })).toBeVisible({ timeout: 20_000 })
  // The reload can be answered offline only by a service worker that already controls the page,
  // and it gains control some time after the first load.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await context.setOffline(true)
  await page.reload()
  await expect(page.getByText('Нет подключения к интернету')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Скоро' })).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByText('Соединение восстановлено')).toBeVisible()
})
