/*
 * Drives a club owner's push messages through a real backend while single requests are made to
 * fail. Route handlers break the sending in two ways, then the device goes offline, then one
 * setting is refused. After each failure the page has to keep or restore what it showed. The title
 * holds the current time, so it also serves as the key by which the stored rows are found. The
 * steps build on each other: the count in the outbox covers both attempts to send.
 */
import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { loseAnswer } from '../line.ts'
import { expect, type Route, test } from '../test.ts'

test('the owner writes to all players: nothing typed is lost, nothing is sent twice', async ({
  page,
  request,
}) => {
  const title = `Сегодня два турнира ${Date.now()}`
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=push')
  await page.getByRole('tab', { name: 'Отправить' }).click()
  await page.getByLabel('Заголовок').fill(title)
  await page.getByLabel('Текст сообщения').fill('Начинаем в 19:00')
  const send = page.getByRole('button', { name: /^Отправить всем \(\d+\)$/ })
  const sender = '**/functions/v1/send-push-notification'
  // Aborted before it leaves the browser, so this attempt stores nothing on the server.
  await page.route(sender, (route) => route.abort())
  const question = page.getByRole('dialog', { name: /^Отправить \d+ участ\S+ клуба «Полночь»\?$/ })
  const agree = () => question.getByRole('button', { name: 'Отправить' }).click()
  // Enter in a field asks, and pressed once more it sends nothing.
  await page.getByLabel('Заголовок').press('Enter')
  await expect(question).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(question).toBeHidden()
  await send.click()
  await agree()
  await expect(page.getByRole('alert')).toContainText('Ошибка отправки')
  await expect(page.getByLabel('Заголовок')).toHaveValue(title)

  // The aborting handler has to go first. `loseAnswer` serves one request, and a repeat after it
  // must reach the server instead of falling back to the abort.
  await page.unroute(sender)
  await page.route(sender, loseAnswer, { times: 1 })
  await send.dblclick()
  await agree()
  // No phone of the club has asked for pushes.
  await expect(page.getByRole('alert')).toContainText('Сообщение никто не получил')
  await expect(page.getByLabel('Заголовок')).toHaveValue(title)
  await page.getByRole('tab', { name: 'История' }).click()
  await expect(page.getByRole('listitem').filter({ hasText: title })).toContainText('Никто не получил')
  const { read } = await signInToBackend(request)
  // The aborted attempt adds no row, the one whose answer was lost adds one, and neither the
  // double click nor a repeat may add another: 0 + 1 + 0 = 1.
  expect(await read(`outbox?subject=eq.${encodeURIComponent(title)}`)).toHaveLength(1)

  // What saves by itself waits for the line, too.
  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  const words = page.getByLabel('Текст', { exact: true }).last()
  await page.context().setOffline(true)
  await words.fill(title)
  await expect(page.getByText('Изменение не сохранено').first()).toBeVisible()
  await expect(words).toHaveValue(title)
  await page.context().setOffline(false)
  // Matches just the text typed above, so one row means that it was saved after the line came
  // back, and none that the reset was saved too.
  const stored = `club_pushes?rating_change_body=eq.${encodeURIComponent(title)}&select=clan_id`
  await expect.poll(() => read(stored)).toHaveLength(1)
  await page.getByRole('button', { name: 'Сбросить' }).last().click()
  await expect.poll(() => read(stored)).toHaveLength(0)

  // A switch that was refused goes back, and can be pressed again.
  await page.getByRole('tab', { name: 'Типы' }).click()
  const results = page.getByRole('switch', { name: 'Результаты' })
  const refuse = (route: Route) => route.fulfill({ status: 400, json: {} })
  // Refuses one request, so the second press gets through to the backend.
  await page.route(/club_pushes\?.*select=clan_id/, refuse, { times: 1 })
  await results.click()
  await expect(results).toBeChecked()
  await results.click()
  await expect.poll(() => read('club_pushes?tournament_results=is.false&select=clan_id')).toHaveLength(1)
})
