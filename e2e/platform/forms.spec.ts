import { submitSignIn } from '../accounts.ts'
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
  await text.fill('Вход со двора')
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
