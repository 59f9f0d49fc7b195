/*
 * Takes an invitation from the editor to a stranger's phone: tournament data is loaded, a place is
 * typed in, the post is checked and the card is opened and downloaded. Nothing but the link passes
 * between the two browsers, so the card has to be found from it alone.
 */
import { signIn } from '../accounts.ts'
import { expect, PHONE, test } from '../test.ts'

test('a knockout becomes a post and a card that opens from its link on the phone of a stranger', async ({
  browser,
  request,
}) => {
  const context = await browser.newContext()
  const editor = await context.newPage()
  await signIn(editor, 'admin@tavrello.local')
  await editor.goto('/admin?tab=invitations')
  await editor.getByPlaceholder('Загрузить данные турнира...').fill('нокаут месяца')
  await editor.getByRole('option', { name: /Нокаут месяца №1 / }).click()
  await expect(editor.getByText('Данные загружены')).toBeVisible()
  await editor.getByLabel('Место').fill('Зал «Б»')
  // The s flag lets the dot cross lines, so other lines may stand between the title and the place.
  await expect(editor.getByRole('article', { name: 'WhatsApp приглашение' })).toContainText(
    /✨ Нокаут месяца №1\n.*📍 Зал «Б»\n/s,
  )
  await editor.getByRole('tab', { name: 'Визуальные' }).click()
  // The wait for the new tab starts before the click that opens it, or the event could be missed.
  const opened = context.waitForEvent('page')
  await editor.getByRole('button', { name: 'Открыть карточку' }).first().click()
  const link = (await opened).url()

  // A page made from the browser gets a context of its own, without the editor's login.
  const phone = await browser.newPage(PHONE)
  await phone.goto(link)
  await expect(phone.getByRole('heading', { name: 'Нокаут месяца №1' })).toBeVisible()
  const card = phone.locator('#invitation-card')
  await expect(card).toContainText('LocationЗал «Б»')
  await expect(card).toContainText('FormatНокаут')
  await expect(card).toContainText('Полночь')
  const saved = phone.waitForEvent('download')
  await phone.getByRole('button', { name: 'Скачать' }).click()
  expect((await saved).suggestedFilename()).toMatch(/^poker-invitation-\d\d-\d\d\.png$/)

  // Messengers read what is served and run nothing.
  expect(await (await request.get(link)).text()).toContain('<title>Нокаут месяца №1')
})
