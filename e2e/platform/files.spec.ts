import { openDirectorPanel } from '../director.ts'
import { expect, test } from '../test.ts'

test('a picture is stored under an address of its own, anything else is refused', async ({ browser }) => {
  const page = await openDirectorPanel(browser)
  await page.goto('/vovivudu?tab=tournaments')
  await page.getByRole('button', { name: 'Новый турнир' }).click()
  const field = page.getByRole('region', { name: 'Фон турнирной карточки' })
  const choose = (name: string, mimeType: string, buffer: Buffer) =>
    field.locator('input[type=file]').setInputFiles({ name, mimeType, buffer })
  const picture = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
    'base64',
  )

  await choose('список.txt', 'text/plain', picture)
  await expect(field.getByRole('alert')).toContainText('Выберите изображение')
  await choose('текст.png', 'image/png', Buffer.from('not a picture'))
  await expect(field.getByRole('alert')).toContainText('Не удалось прочитать изображение')

  // Nobody saves without the picture that he has just chosen.
  const action = page.getByRole('button', { name: /^(Создать турнир|Файл ещё загружается…)$/ })
  let letThrough = () => {}
  const line = new Promise<void>((resolve) => {
    letThrough = resolve
  })
  await page.route('**/storage/v1/object/**', async (route) => {
    await line
    await route.continue().catch(() => {})
  })
  await choose('Медленно.png', 'image/png', picture)
  await expect(action).toHaveText('Файл ещё загружается…')
  await expect(action).toBeDisabled()
  // But he may do without it.
  await field.getByRole('button', { name: 'Отменить загрузку' }).click()
  await expect(action).toHaveText('Создать турнир')
  await expect(field.getByRole('alert')).toHaveCount(0)
  await choose('Медленно.png', 'image/png', picture)
  await expect(action).toHaveText('Файл ещё загружается…')
  letThrough()
  await expect(action).toHaveText('Создать турнир')
  await expect(field.getByLabel('Адрес изображения')).toHaveValue(/^\/storage/)
  await field.getByRole('button', { name: 'Убрать' }).click()

  const addresses = new Set()
  for (const _ of [1, 2]) {
    await choose('Зал клуба.png', 'image/png', picture)
    const address = field.getByLabel('Адрес изображения')
    await expect(address).not.toHaveValue([...addresses].join())
    await expect(address).toHaveValue(/^\/storage\/[\w/.-]+\.png$/)
    addresses.add(await address.inputValue())
  }
  expect(addresses.size).toBe(2)
  await field.getByRole('button', { name: 'Убрать' }).click()
  await expect(field.getByRole('img')).toHaveCount(0)
})
