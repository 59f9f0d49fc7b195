/*
 * Checks that diamonds and chips add up when an administrator takes a player from a table in the
 * middle of a hand, by removal or by a ban. Two players sit down, a hand has to be running, and
 * the administrator acts while one of them is still to move. The player then stays until the hand
 * is over, which a fold by whoever is to act brings about. His balance is compared with the stack
 * that the backend recorded for the end of that hand, so it does not matter which of the two
 * folded.
 */
import { readFile } from 'node:fs/promises'
import { arrive, arriveWithDiamonds } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { type APIRequestContext, type Browser, expect, type Page, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()

/**
 * Waits until the page shows the seat as the player's own. Callers may therefore read the table or
 * the balance right after it, with the buy-in already taken.
 */
async function takeSeat(page: Page, table: string, seat: number) {
  await page.goto(`/table/${table}`)
  await press(page, `Сесть на место ${seat}`)
  await press(page, /^Сесть за стол/)
  await expect(page.locator('article[data-hero]')).toHaveAccessibleName(`Место ${seat}`)
}

/**
 * Opens a page of its own for a new player who has diamonds to buy in with, and hands it back so
 * that the caller can act for him.
 */
async function sitDown(
  browser: Browser,
  request: APIRequestContext,
  name: string,
  table: string,
  seat: number,
) {
  const page = await arriveWithDiamonds(browser, request, name)
  await takeSeat(page, table, seat)
  return page
}

/** Whose turn it is. */
async function findTurn(...players: Page[]) {
  // The look is immediate and does not wait, so the result is undefined between turns and before
  // the first deal. Callers poll it when they need a hand to be running.
  for (const page of players) if (await page.getByRole('group', { name: 'Ваш ход' }).isVisible()) return page
}

test('whoever is taken from a new table ends his hand, and his chips are diamonds again', async ({
  browser,
  request,
}) => {
  const { read } = await signInToBackend(request)
  const name = `Стол ${Date.now()}`
  const admin = await openDirectorPanel(browser)
  await press(admin, 'Онлайн')
  await press(admin, 'Столы')
  await press(admin, 'Создать стол')
  const dialog = admin.getByRole('dialog')
  await dialog.getByLabel('Big Blind').fill('5')
  // Without a name the table is refused and the dialog stays open, so the same form is filled in
  // further and sent again.
  await dialog.getByRole('button', { name: 'Создать' }).click()
  await expect(dialog.getByText('Укажите название стола')).toBeVisible()
  await dialog.getByLabel('Название стола').fill(name)
  await dialog.getByLabel('Big Blind').fill('20')
  // Two minutes to act keep the turn from running out while the administrator works in the other
  // window.
  await dialog.getByLabel('Время на ход').fill('120')
  await dialog.getByRole('button', { name: 'Создать' }).click()
  await expect(admin.getByRole('article', { name })).toContainText('0/9 игроков')

  const [{ id }] = await read(`poker_tables?name=eq.${name}&select=id`)
  const player = await sitDown(browser, request, `Игрок ${name}`, id, 1)
  // Read before the rival sits down, so the one row found is the player's.
  const [seat] = await read(`poker_table_players?table_id=eq.${id}&select=player_id,player:players(name)`)
  const readBalance = async () =>
    (await read(`diamond_wallets?player_id=eq.${seat.player_id}&select=balance`))[0].balance
  // The balance with the buy-in already taken out. It is the base for both comparisons below.
  const seated = await readBalance()
  const rival = await sitDown(browser, request, `Сосед ${name}`, id, 4)

  const findActing = () => findTurn(player, rival)
  await expect.poll(findActing).toBeDefined()
  await press(admin, 'Мониторинг')
  // The table's name alone would also match the rival at seat 4, so the seat is part of the
  // filter.
  const row = admin.getByRole('listitem').filter({ hasText: name }).filter({ hasText: 'Место 1' })
  await row.getByRole('button').click()
  await admin.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(row).toContainText('Уйдёт после раздачи')
  // Nothing is paid back while the hand is open, as his chips may still change hands in it.
  expect(await readBalance()).toBe(seated)

  // With two players one fold ends the hand. The turn is looked up again, because it may have
  // passed on since the poll.
  const acting = await findActing()
  if (acting) await press(acting, 'Fold')
  await expect(row).toBeHidden()
  const [hand] = await read(`poker_hands?table_id=eq.${id}&select=id&order=hand_number&limit=1`)
  const [played] = await read(
    `poker_hand_players?hand_id=eq.${hand.id}&player_id=eq.${seat.player_id}&select=stack_end`,
  )
  // What he gets back is his stack at the end of the hand and not his buy-in: with 600 left in the
  // wallet and 390 at the end, he has to have 990.
  expect(await readBalance()).toBe(seated + played.stack_end)

  await press(admin, 'История')
  await admin.getByLabel('Поиск раздачи').fill(name)
  await admin.getByRole('row', { name }).last().click()
  // The locator is looked up anew at each use, so the name that stood for the form above now finds
  // the dialog of the hand opened from the history.
  await dialog.getByRole('tab', { name: 'Игроки' }).click()
  await expect(dialog.getByRole('listitem').filter({ hasText: `Сосед ${name}` })).toBeVisible()
})

test('whoever is barred during a hand ends it, has his diamonds back and no seat any more', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  // The name starts like a spreadsheet formula, which matters for the export at the end. It also
  // holds a plus sign, so it has to be encoded in the query below.
  const name = `=1+${Date.now()}`
  const { page: guest } = await arrive(browser, request, name, '/')
  const admin = await openDirectorPanel(browser)
  await press(admin, 'Онлайн')
  await press(admin, 'Алмазы')
  await admin.getByPlaceholder('Поиск игрока...').fill(name)
  await press(admin, `Начислить алмазы: ${name}`)
  const dialog = admin.getByRole('dialog')
  // The amount is typed with a space between the thousands and has to be read as 1000.
  await dialog.getByLabel('Количество алмазов').fill('1 000')
  await dialog.getByRole('button', { name: 'Начислить' }).click()
  await expect(admin.getByRole('row', { name })).toContainText('1 000 💎')

  const [{ id: table }] = await write('poker_tables', {
    name: `Стол ${name}`,
    min_buy_in: 400,
    max_buy_in: 2000,
    action_time_seconds: 120,
  })
  await takeSeat(guest, table, 1)
  const rival = await sitDown(browser, request, `Сосед ${Date.now()}`, table, 4)
  // The ban is meant to fall into a running hand, so it waits until one of the two is to act.
  await expect.poll(() => findTurn(guest, rival)).toBeDefined()

  await press(admin, 'Баны')
  await press(admin, 'Заблокировать игрока')
  await dialog.getByRole('combobox', { name: 'Поиск игрока' }).fill(name)
  await admin.getByRole('option', { name }).click()
  await dialog.getByLabel('Причина блокировки').fill('Сговор')
  await dialog.getByRole('button', { name: 'Заблокировать' }).click()
  const ban = admin.getByRole('row', { name })
  await expect(ban).toContainText('Встанет из-за стола после раздачи')
  const acting = await findTurn(guest, rival)
  if (acting) await press(acting, 'Fold')
  // This text goes once the hand is over and he has left the table. The balance is read after
  // that, as it would lack the returned stack before.
  await expect(ban).not.toContainText('после раздачи')

  // The inner join makes the filter on the player's name drop the wallets of others, where a plain
  // join would keep them with an empty player.
  const [wallet] = await read(
    `diamond_wallets?select=balance,player_id,player:players!inner(name)&player.name=eq.${encodeURIComponent(name)}`,
  )
  const [played] = await read(`poker_hand_players?select=stack_end&player_id=eq.${wallet.player_id}`)
  // He was given 1000 and sat down with the least buy-in of 400, which leaves 600. The stack at
  // the end of his one hand comes on top.
  expect(wallet.balance).toBe(600 + played.stack_end)
  // A kept seat has an entry of its own in the history, which goes with it.
  await expect(guest).not.toHaveURL(/seat=/)
  // He is sent back to the table to see that the ban also holds for coming in anew.
  await guest.goto(`/table/${table}`)
  await expect(guest.getByRole('alert')).toHaveText('Вам закрыт доступ к онлайн-покеру')

  await press(admin, 'Экспорт')
  // Listening starts before the press, or a quick download could be over before anybody waits for
  // it.
  const [file] = await Promise.all([admin.waitForEvent('download'), press(admin, 'Скачать CSV')])
  // The apostrophe before the name makes a spreadsheet take it as text and not work out =1+ and
  // the number.
  expect(await readFile(await file.path(), 'utf8')).toContain(`,'${name},`)
})
