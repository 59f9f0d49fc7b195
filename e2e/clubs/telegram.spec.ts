/*
 * Follows a player who registers and cancels inside a Telegram mini app while a director's panel
 * stays open beside him. The phone is one page for the whole test, so what the app stores on the
 * device outlives each launch. The director's page is never reloaded, so its counts have to change
 * by themselves. Later launches rely on the earlier ones: first outdated data is refused, then the
 * player enters, and after that the device is expected to know him.
 */
import { publishTournament, signInToBackend } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

/** Presses the bot's button in the window that stands in for Telegram. */
async function openMiniApp(page: Page, choices: Record<string, string> = {}) {
  // Loads the window anew for each launch. The frame locator returned below is looked up at each
  // use, so one from an earlier launch would find the frame of the latest.
  await page.goto('/functions/v1/local-telegram')
  for (const [label, option] of Object.entries(choices)) await page.getByLabel(label).selectOption(option)
  await page.getByRole('button', { name: 'Открыть мини-приложение' }).click()
  return page.frameLocator('iframe')
}

test('a player enters from Telegram, the director sees him at once, and the device knows him again', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const name = `Из чата ${Date.now()}`
  const { id } = await publishTournament(backend, name)
  const director = await openDirectorPanel(browser, id)
  // The count is part of the tab's name, so finding the tab checks the number: 0 at first, 1 after
  // the registration, 0 again after the cancellation.
  const waiting = (count: number) => director.getByRole('tab', { name: `Ожидают (${count})` })
  await waiting(0).click()

  const phone = await browser.newPage(PHONE)
  const late = await openMiniApp(phone, { Кто: 'Борис Пробный', 'Данные запуска': 'двухдневной давности' })
  await late.getByLabel('Я согласен').check()
  await late.getByRole('button', { name: 'Войти' }).click()
  await expect(late.getByText(/устарели/)).toBeVisible()
  await late.getByRole('button', { name: 'Закрыть' }).click()

  const app = await openMiniApp(phone, { Кто: 'Борис Пробный' })
  await app.getByRole('button', { name: 'Турниры' }).last().click()
  const card = app.getByRole('article', { name })
  await card.getByRole('button', { name: 'Записаться' }).click()
  await expect(card.getByText('Вы зарегистрированы')).toBeVisible()
  await expect(waiting(1)).toBeVisible()
  await expect(director.getByRole('listitem').filter({ hasText: 'Борис' })).toBeVisible()
  await app.getByRole('button', { name: 'Главная' }).click()
  await app.getByRole('button', { name: new RegExp(`Зарегистрирован.*${name}`) }).click()
  const cancel = app.getByRole('dialog').getByRole('button', { name: 'Отменить' })
  const agree = app.getByRole('button', { name: 'Отменить регистрацию' })
  await cancel.click()
  // Telegram's button closes the question, and leaves what lies below it.
  await expect(agree).toBeVisible()
  // Looked up on the page and not in the frame, because this button belongs to the window around
  // the app.
  await phone.getByRole('button', { name: 'Назад' }).click()
  await expect(agree).toBeHidden()
  await cancel.click()
  await agree.click()
  await expect(waiting(0)).toBeVisible()

  // Without launch data nothing tells the app who he is, so his name here comes from what the
  // device kept.
  const ofClub = await openMiniApp(phone, { 'Мини-приложение': 'Полночь', 'Данные запуска': 'нет' })
  await expect(ofClub.getByRole('button', { name: /^Борис/ })).toBeVisible()
  await phone.getByRole('button', { name: 'Назад' }).click()
  await ofClub.getByRole('button', { name: 'Войти без клуба' }).click()
  await expect(ofClub.getByRole('button', { name: 'Поддержка' })).toBeVisible()

  // Somebody else with the same phone is not taken for him, even when Telegram names her late.
  const other = await openMiniApp(phone, { Кто: 'Анна Пробная', 'Данные запуска': 'с опозданием' })
  await expect(other.getByText('@anna_proba')).toBeVisible()
})
