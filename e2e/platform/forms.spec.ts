import { signIn, submitSignIn } from '../accounts.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Locator, test } from '../test.ts'

test.use({ viewport: { width: 390, height: 664 } })

/** Whether all of a field could be pressed. */
const isSeen = (field: Locator) =>
  field.evaluate((field) => {
    const { left, top, bottom } = field.getBoundingClientRect()
    return [top + 4, bottom - 4].every((y) => document.elementFromPoint(left + 40, y) === field)
  })

test('on a phone neither the button of a form nor what is said there lies over a field that is filled in', async ({
  page,
}) => {
  await page.goto('/auth?next=/club-admin%3Ftab%3Dcontent%26section%3Dcontacts')
  const password = page.getByLabel('Пароль')
  await page.getByLabel('Email').fill('owner@tavrello.local')
  await password.fill('something else')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await expect(page.getByRole('alert')).toContainText('Неверный')
  await expect.poll(() => isSeen(password)).toBe(true)
  await submitSignIn(page, 'owner@tavrello.local')

  const form = page.locator('form').filter({ has: page.getByRole('button', { name: 'Сохранить контакты' }) })
  const text = form.getByLabel('Описание')
  await expect(text).toBeVisible()
  const measure = () => page.evaluate(() => document.documentElement.scrollHeight)
  const length = await measure()
  await text.fill('Вход со двора')
  await expect(form.getByRole('button', { name: 'Сохранить контакты' })).toBeEnabled()
  expect(await measure(), 'the button adds nothing below the form').toBe(length)
  const fields = await form.getByRole('textbox').all()
  expect(fields.length).toBeGreaterThan(5)
  // With its keyboard a phone has half as much room.
  for (const height of [664, 340]) {
    await page.setViewportSize({ width: 390, height })
    for (const field of fields) {
      await field.blur()
      await field.focus()
      expect(await isSeen(field), `${await field.getAttribute('placeholder')} at ${height}`).toBe(true)
    }
  }
})

test('whoever presses a price and types replaces it, also with the unit behind it', async ({ browser }) => {
  const page = await openDirectorPanel(browser)
  await page.goto('/vovivudu?tab=tournaments')
  await page.getByRole('button', { name: 'Новый турнир' }).click()
  const fee = page.getByLabel('Организационный взнос')
  await expect(fee).toHaveValue('1 000 ₽')
  await fee.click({ position: { x: 120, y: 20 } })
  await expect.poll(() => fee.evaluate((field: HTMLInputElement) => field.selectionEnd)).toBe(7)
  await page.keyboard.type('500')
  await expect(fee).toHaveValue('500 ₽')
  // The kit hears of the next field only after a quick first digit.
  await page.keyboard.press('Tab')
  await page.keyboard.type('2500')
  await expect(page.getByLabel('Стартовые фишки')).toHaveValue('2 500')
})

test('a page that is loaded anew brings back what was being written, but no password, and nothing to somebody else', async ({
  page,
}) => {
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=tournaments')
  const create = page.getByRole('button', { name: 'Новый турнир' })
  await create.click()
  const title = page.getByLabel('Название')
  await title.fill('Недописанный')
  await page.reload()
  await expect(title).toHaveValue('Недописанный')

  const left = () => page.evaluate(() => JSON.stringify({ ...sessionStorage }))
  await signIn(page, 'director@tavrello.local')
  await page.reload()
  await expect(create).toBeVisible()
  await expect(title).toBeHidden()
  expect(await left()).not.toContain('Недописанный')

  await page.context().clearCookies()
  await page.evaluate(() => localStorage.clear())
  await page.goto('/auth?way=register')
  await page.getByLabel('Никнейм').fill('Новичок')
  await page.getByLabel('Пароль').fill('long-password')
  // So a phone tells that it may throw the page away.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  expect(await left()).not.toContain('long-password')
  await page.reload()
  await expect(page.getByLabel('Никнейм')).toHaveValue('Новичок')
  await expect(page.getByLabel('Пароль')).toHaveValue('')
})

test('what is typed about a text that a colleague removes stays, also when the page is loaded anew', async ({
  page,
  browser,
}) => {
  const colleague = await browser.newPage()
  for (const one of [page, colleague]) {
    await one.setViewportSize({ width: 1280, height: 800 })
    await signIn(one, 'owner@tavrello.local')
    await one.goto('/club-admin?tab=content&section=rules')
  }
  const edit = page.getByRole('button', { name: /^Изменить: / }).last()
  const name = (await edit.getAttribute('aria-label'))?.replace('Изменить', 'Удалить')
  await edit.click()
  const text = page.getByLabel('Содержание')
  await text.fill('Новое правило')
  await colleague.getByRole('button', { name }).click()
  await colleague.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  for (const _ of ['open', 'loaded anew']) {
    await expect(page.getByText('Кто-то удалил эту запись')).toBeVisible()
    await expect(text).toHaveValue('Новое правило')
    await page.reload()
  }
})

test('what was stored while its page went is neither replaced by the next one nor done to others', async ({
  page,
}) => {
  await signIn(page, 'owner@tavrello.local')
  const stored: string[] = []
  await page.route('**/rest/v1/club_content*', async (route) => {
    if (route.request().method() === 'GET') return route.fallback()
    await route.fetch()
    stored.push(route.request().method())
  })

  await page.goto('/club-admin?tab=content&section=news')
  const title = page.getByLabel('Заголовок')
  const add = page.getByRole('button', { name: 'Добавить запись' })
  await title.fill('Первая')
  await add.click()
  await expect.poll(() => stored).toHaveLength(1)
  await page.reload()
  await expect(page.getByText('Возможно, всё уже сделано')).toBeVisible()
  await title.fill('Вторая')
  await add.click()
  await expect.poll(() => stored).toHaveLength(2)
  await page.reload()
  for (const post of ['Первая', 'Вторая'])
    await expect(page.getByRole('heading', { name: post })).toBeVisible()

  await page.goto('/club-admin?tab=content&section=amenities')
  const switches = page.getByRole('main').getByRole('switch')
  const states = () => switches.evaluateAll((all: HTMLInputElement[]) => all.map(({ checked }) => checked))
  await expect(switches.first()).toBeVisible()
  const [first, ...others] = await states()
  await switches.first().press('Space')
  await expect.poll(() => stored).toHaveLength(3)
  await page.reload()
  await expect.poll(states).toEqual([!first, ...others])
  expect(stored).toHaveLength(3)
})
