/*
 * Works through the tournament list of a club's own pages, as its owner and as a director.
 * openClub signs an account in and gives back a function that changes the section, which the first
 * two tests use to move about. The first follows a copied tournament into the finances and their
 * export, the second checks what a director may do with his own tournaments and with others. The
 * last holds back one answer to see that it can't replace a dialog opened later.
 */
import { readSheet } from 'read-excel-file/node'
import { signIn } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { expect, IN_A_MONTH, type Page, test } from '../test.ts'

async function openClub(page: Page, account: string) {
  await signIn(page, account)
  await page.goto('/club-admin')
  // The sections may stand in a navigation or in a side column, so either is accepted. Searching
  // only there keeps a button of the same name in the page's content from being pressed.
  const sections = page.getByRole('navigation').or(page.locator('aside'))
  return (tab: string) => sections.getByRole('button', { name: tab, exact: true }).first().click()
}

test('a club copies a tournament, takes it through its evening and finds it in its finances', async ({
  page,
}) => {
  const openTab = await openClub(page, 'owner@tavrello.local')
  await openTab('Турниры')
  const original = page.getByRole('article', { name: 'Кубок основателей', exact: true })
  await original.getByRole('button', { name: /^Действия/ }).click()
  await page.getByRole('menuitem', { name: 'Копировать' }).click()
  await page.getByLabel('Время начала').fill(IN_A_MONTH)
  await page.getByRole('dialog').getByRole('button', { name: 'Создать турнир' }).click()

  const card = page.getByRole('article', { name: 'Кубок основателей (копия)' })
  // Each press waits for its button, and that one appears when the press before it has taken
  // effect. Publishing must work again after hiding.
  for (const button of ['Опубликовать', 'Скрыть', 'Опубликовать'])
    await card.getByRole('button', { name: button }).click()
  await card.getByRole('button', { name: 'Запустить' }).click()
  // Its day is far away.
  await page.getByRole('button', { name: 'Начать сейчас' }).click()
  await expect(card.getByText('LVL 1')).toBeVisible()
  await card.getByRole('button', { name: 'Пауза' }).click()
  await expect(card.getByText('ПАУЗА')).toBeVisible()
  // A fee that was mistyped is put right while it is played.
  await card.getByRole('button', { name: /^Действия/ }).click()
  await page.getByRole('menuitem', { name: 'Редактировать' }).click()
  await page.getByLabel('Организационный взнос').fill('1900')
  await page.getByRole('dialog').getByRole('button', { name: 'Сохранить' }).click()
  await expect(card.getByText('1 900 ₽')).toBeVisible()
  await card.getByRole('button', { name: 'Управление' }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Кубок основателей (копия)' })).toBeVisible()
  await page.getByRole('button', { name: 'К турнирам клуба' }).click()
  await expect(card).toBeVisible()
  // A menu that was open before he went there is closed, and opens with one press.
  await card.getByRole('button', { name: /^Действия/ }).click()
  await expect(page.getByRole('menuitem', { name: 'Редактировать' })).toBeVisible()
  await page.keyboard.press('Escape')

  await openTab('Финансы')
  const table = page.getByRole('table', { name: 'P&L по турнирам' })
  await expect(table.getByRole('row', { name: /^Кубок основателей \(копия\)/ })).toBeVisible()
  // All but digits and tabs is removed, and the tabs then part the cells: a label, 1 900 ₽ and 500
  // ₽ become 1900 and 500. The label is left empty and is filtered out.
  const readTotals = async () =>
    (await table.locator('tfoot').innerText())
      .replace(/[^\d\t]/g, '')
      .split('\t')
      .filter(Boolean)
      .map(Number)
  // Other roads sell entries in this club meanwhile.
  await expect(async () => {
    const before = await readTotals()
    // The wait begins before the press, or a quick download could be over before anyone listens.
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: 'Excel' }).click()
    const rows = await readSheet(await (await download).path())
    const totals = rows.at(-1)?.filter((cell) => typeof cell === 'number') ?? []
    // An entry sold during the export may or may not be in the sheet, so its last row has to equal
    // the totals from just before or just after. If it equals neither, all is done again.
    expect([before, await readTotals()]).toContainEqual(totals)
  }).toPass()

  await openTab('Синхронизация')
  const copy = page.waitForEvent('download')
  await page.getByRole('main').getByRole('button', { name: 'Экспорт', exact: true }).click()
  expect((await copy).suggestedFilename()).toContain('poker-club-export')
})

test('a director runs every tournament, and changes and deletes his own', async ({ page }) => {
  const openTab = await openClub(page, 'director@tavrello.local')
  await openTab('Игроки')
  await expect(page.getByRole('button', { name: 'Excel' })).toBeDisabled()
  await openTab('Турниры')
  const buttonsOf = (name: string) => page.getByRole('article', { name }).getByRole('button')
  // On a tournament that isn't his the director gets a single button, without a menu. The click at
  // the end relies on this, since it fails when several buttons fit.
  await expect(buttonsOf('Финал сезона')).toHaveCount(1)

  await page.getByRole('button', { name: 'Новый турнир' }).click()
  await page.getByLabel('Название мероприятия').fill('Вечер директора')
  const create = page.getByRole('dialog').getByRole('button', { name: 'Создать турнир' })
  await page.getByLabel('Время начала').fill('2020-03-01T19:00')
  await create.click()
  // A date in the past is questioned. Cancelling leads back to the form with its name still filled
  // in, so only the date is entered anew.
  await page.getByRole('dialog', { name: 'Дата верна?' }).getByRole('button', { name: 'Отмена' }).click()
  await page.getByLabel('Время начала').fill(IN_A_MONTH)
  await create.click()
  await buttonsOf('Вечер директора')
    .filter({ hasText: /^Опубликовать$/ })
    .click()
  const menu = page.getByRole('button', { name: 'Действия: Вечер директора' })
  await menu.click()
  await page.getByRole('menuitem', { name: 'Редактировать' }).click()
  await expect(page.getByRole('dialog', { name: /^Редактировать турнир/ })).toBeVisible()
  await page.keyboard.press('Escape')
  // After Escape the focus must be back on the button that opened the menu, so that someone with a
  // keyboard doesn't lose his place.
  await expect(menu).toBeFocused()
  await menu.click()
  await page.getByRole('menuitem', { name: 'Удалить' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(menu).toBeHidden()

  await buttonsOf('Финал сезона').click()
  await expect(page.getByRole('button', { name: 'К турнирам клуба' })).toBeVisible()
})

test('of two tournaments that are opened one after the other the last one opens, and stays', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const [first, second] = ['Первый', 'Второй'].map((name) => `${name} ${Date.now()}`) as [string, string]
  const { id } = await publishTournament(backend, first)
  await publishTournament(backend, second)
  const page = await browser.newPage()
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=tournaments')
  let answer = () => {}
  const held = new Promise<void>((answered) => {
    answer = answered
  })
  // Only requests for the first tournament by its id are held, so the second one can load and open
  // its dialog meanwhile.
  await page.route(new RegExp(`/tournaments\\?.*id=eq\\.${id}`), async (route) => {
    await held
    await route.continue()
  })
  const choose = async (name: string, deed: string) => {
    await page.getByRole('button', { name: `Действия: ${name}` }).click()
    await page.getByRole('menuitem', { name: deed }).click()
  }
  await choose(first, 'Редактировать')
  await choose(second, 'Копировать')
  const name = page.getByRole('dialog').getByLabel('Название')
  await expect(name).toHaveValue(`${second} (копия)`)
  // Listening starts before the answer is let go; afterwards it might already have passed.
  const late = page.waitForResponse(new RegExp(`/tournaments\\?.*id=eq\\.${id}`))
  answer()
  await late
  // The page gets a moment to do something with the late answer. Without it the check could
  // succeed before the dialog had a chance to change.
  await page.waitForTimeout(300)
  await expect(name).toHaveValue(`${second} (копия)`)
})
