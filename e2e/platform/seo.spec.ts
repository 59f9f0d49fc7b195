import { signIn } from '../accounts.ts'
import { expect, test } from '../test.ts'

test('a page’s new record reaches whoever has it open, and what the server hands out', async ({
  browser,
  page,
  request,
}) => {
  const visitor = await browser.newPage()
  await visitor.goto('/?mode=aggregator')
  await visitor.getByRole('link', { name: 'О платформе' }).click()
  await expect(visitor).toHaveTitle('О платформе Tavrello — агрегатор покерных клубов')

  await signIn(page, 'admin@tavrello.local')
  await page.goto('/admin?tab=seo')
  await page.getByRole('button', { name: 'Изменить: about' }).click()
  await page.getByLabel('Meta Title').fill('Клубы & турниры')
  // What is being typed shows in the previews, and waits there for its saving.
  await page.getByRole('tab', { name: 'Превью' }).click()
  await expect(page.getByRole('article', { name: 'Результат в Google' })).toContainText('Клубы & турниры')
  await page.getByRole('tab', { name: 'Обзор' }).click()
  await page.getByRole('button', { name: 'Обновить' }).click()

  await expect(visitor).toHaveTitle('Клубы & турниры')
  // Where somebody has just asked for the page, the server keeps what it read for him a while.
  const readServed = async () => (await request.get('/about?mode=aggregator')).text()
  await expect.poll(readServed, { timeout: 90_000 }).toContain('<title>Клубы &amp; турниры</title>')
})
