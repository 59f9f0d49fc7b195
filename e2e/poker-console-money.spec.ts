/*
 * Follows a player's diamonds through a cash table from which an administrator removes him in the
 * middle of a hand. The administrator creates the table in one window, two players sit down in
 * others, and the backend session reads balances and stacks to compare. The removal has to wait
 * for the end of the hand, and only then may the chips return to the wallet.
 */
import { type Browser, expect as expectSoon, type Page, test } from '@playwright/test'
import { openDirectorWindow, signIn, signInToBackend } from './director.ts'

/** Hands take their time. */
const expect = expectSoon.configure({ timeout: 30_000 })

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()

/**
 * Gives the player a context of his own, so several can be signed in side by side. It returns once
 * the seat is shown as his, so the buy-in can be read afterwards.
 */
async function sitDown(browser: Browser, email: string, table: string, seat: number) {
  const page = await (await browser.newContext({ reducedMotion: 'reduce' })).newPage()
  await signIn(page, email)
  await page.goto(`/table/${table}`)
  await press(page, `Сесть на место ${seat}`)
  await press(page, /^Сесть за стол/)
  await expect(page.locator('article[data-hero]')).toHaveAccessibleName(`Место ${seat}`)
  return page
}

test('whoever is taken from a new table ends his hand, and his chips are diamonds again', async ({
  browser,
  request,
}) => {
  test.setTimeout(300_000)
  const { read } = await signInToBackend(request)
  const name = `Стол ${Date.now()}`
  const admin = await openDirectorWindow(browser)
  await press(admin, 'Онлайн')
  await press(admin, 'Столы')
  await press(admin, 'Создать стол')
  const dialog = admin.getByRole('dialog')
  // Tries to create the table without a name first; the dialog must stay open with its complaint
  // and take the corrected values.
  await dialog.getByLabel('Big Blind').fill('5')
  await dialog.getByRole('button', { name: 'Создать' }).click()
  await expect(dialog.getByText('Укажите название стола')).toBeVisible()
  await dialog.getByLabel('Название стола').fill(name)
  await dialog.getByLabel('Big Blind').fill('20')
  await dialog.getByLabel('Время на ход').fill('120')
  await dialog.getByRole('button', { name: 'Создать' }).click()
  await expect(admin.getByRole('article', { name })).toContainText('0/9 игроков')

  const [{ id }] = await read(`poker_tables?name=eq.${name}&select=id`)
  const player = await sitDown(browser, 'player@tavrello.local', id, 1)
  // Read before the rival sits down, so the first row can be no one but the player.
  const [seat] = await read(`poker_table_players?table_id=eq.${id}&select=player_id,player:players(name)`)
  const readBalance = async () =>
    (await read(`diamond_wallets?player_id=eq.${seat.player_id}&select=balance`))[0].balance
  // This balance is taken after the buy-in and so lacks the chips now on the table.
  const seated = await readBalance()
  const rival = await sitDown(browser, 'director@tavrello.local', id, 4)

  const playing = [player, rival].map((page) => ({
    page,
    turn: page.getByRole('group', { name: 'Ваш ход' }),
  }))
  // Either of the two may have to act first; until a hand is dealt nobody does, and the result is
  // undefined, which the poll waits out.
  const findActing = async () => {
    for (const { page, turn } of playing) if (await turn.isVisible()) return page
  }
  await expect.poll(findActing).toBeDefined()
  await press(admin, 'Мониторинг')
  const row = admin.getByRole('listitem').filter({ hasText: `${name} • Место 1` })
  await row.getByRole('button').click()
  await admin.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(row).toContainText('Уйдёт после раздачи')
  // Still in the hand, he must not have been paid yet.
  expect(await readBalance()).toBe(seated)

  const acting = await findActing()
  // With two players, one fold ends the hand, whoever makes it.
  if (acting) await press(acting, 'Fold')
  await expect(row).toBeHidden()
  // The lowest hand number is the first hand, the one he was removed from.
  const [hand] = await read(`poker_hands?table_id=eq.${id}&select=id&order=hand_number&limit=1`)
  const [played] = await read(
    `poker_hand_players?hand_id=eq.${hand.id}&player_id=eq.${seat.player_id}&select=stack_end`,
  )
  // A wallet of 500 and a final stack of 1980 must give 2480: what he won or lost in that hand
  // counts.
  expect(await readBalance()).toBe(seated + played.stack_end)
})
