import { signIn } from '../accounts.ts'
import { type Browser, expect, test } from '../test.ts'

async function openConsole(browser: Browser) {
  const page = await browser.newPage()
  await signIn(page, 'admin@tavrello.local')
  await page.goto('/admin')
  return { page, tabs: page.getByRole('complementary').getByRole('button') }
}

test('every tab of the console opens', async ({ browser }) => {
  const { page, tabs } = await openConsole(browser)
  await expect(tabs).toHaveCount(28)
  for (const tab of await tabs.all()) {
    const name = await tab.textContent()
    await tab.click()
    // Tournaments are run on a page of their own.
    if (name === 'Турниры') {
      await expect(page).toHaveURL(/vovivudu/)
      await page.goBack()
    }
    await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  }
})

test('an administrator finds a player by his account, and makes the gallery lighter', async ({ browser }) => {
  const { page, tabs } = await openConsole(browser)
  await tabs.filter({ hasText: 'Игроки' }).click()
  await page.getByLabel('Поиск игроков').fill('OWNER@tavrello')
  await expect(page.getByRole('heading', { name: 'Список игроков (1)' })).toBeVisible()

  const title = `Зал ${Date.now()}`
  await tabs.filter({ hasText: 'Галерея' }).click()
  for (const name of [`Вечер ${title}`, title]) {
    await page.getByRole('button', { name: 'Добавить', exact: true }).click()
    await page.getByLabel('Название').fill(name)
    await page.locator('input[type=file]').setInputFiles('public/demo/hall.jpg')
    await page.getByRole('button', { name: 'Сохранить' }).click()
    await expect(page.getByRole('article').first()).toContainText(name)
  }

  const visitor = await browser.newPage()
  const weigh = async () => {
    await visitor.goto('/gallery?mode=aggregator')
    const address = await visitor.getByRole('img', { name: title, exact: true }).getAttribute('src')
    return (await (await visitor.request.get(address ?? '')).body()).length
  }
  const before = await weigh()
  await tabs.filter({ hasText: 'Оптимизация изображений' }).click()
  await page.getByRole('button', { name: 'Оптимизировать все' }).click()
  await expect(page.getByText(/Оптимизировано ([2-9]|\d\d+) изображени/)).toBeVisible()
  expect(await weigh()).toBeLessThan(before)
})
