/*
 * Plays a cash table and a tournament in the browser against a game server that the test opens and
 * steers itself, while players, tables and entries are written to the backend. The page reaches
 * that server through its browser context, so each test invites the context before it opens a
 * table. From there the page's presses arrive in server.heard, and calls such as pay, cutOff or
 * breakTable make the next thing happen at the table. Each step waits for what the page shows
 * before the server is told to go on.
 */
import { arriveWithDiamonds } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openOtherGameServer } from '../other-game-server.ts'
import { expect, type Page, test } from '../test.ts'

/**
 * A string matches part of a button's name, and a pattern such as /^Call 10/ also fixes its
 * beginning. The click fails if several buttons match, so a name has to be distinct on the page as
 * it then stands.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const own = (page: Page) => page.locator('article[data-hero]')
const openCards = (page: Page) => page.getByRole('img', { name: 'туз червей' })

test('somebody sits down at a table that a server of another make deals, comes back after a lost connection, wins a hand and leaves', async ({
  browser,
  request,
}) => {
  const { write } = await signInToBackend(request)
  const [{ id: table }] = await write('poker_tables', { name: `Чужой стол ${Date.now()}`, min_buy_in: 400 })
  const name = `Гость ${Date.now()}`
  const page = await arriveWithDiamonds(browser, request, name)
  const server = await openOtherGameServer()
  await server.invite(page.context())
  await page.goto(`/table/${table}`)

  await press(page, 'Сесть на место 3')
  await press(page, /^Сесть за стол/)
  await expect(own(page)).toHaveAccessibleName('Место 3')
  // The page counts seats from 1 and the message from 0, so place 3 is sent as seatNumber 2. The
  // buy-in is the table's min_buy_in of 400, as nothing else was chosen.
  expect(server.heard[0]).toMatchObject({ tableId: table, playerName: name, seatNumber: 2, buyIn: 400 })
  await expect(page.getByRole('button', { name: /^Call 10/ })).toBeVisible()
  // The connection is lost while the call is still open. After the return the same Call 10 has to
  // be offered again, or the next press finds no button.
  server.cutOff()
  await press(page, 'Вернуться в игру')
  await press(page, /^Call 10/)
  await expect(openCards(page)).toBeVisible()
  server.pay(true)
  // The win doubles the 400 he sat down with.
  await expect(own(page)).toContainText('800')

  await press(page, 'Меню')
  await press(page, 'Покинуть стол')
  await expect(page).not.toHaveURL(/\/table\//)
  // The last message is read once the address has changed, so leaving has to be told to the server
  // and not merely shown by the page.
  expect(server.heard.at(-1)).toMatchObject({ type: 'leave_table', tableId: table })
  server.close()
})

test('a player loses all at such a table of his tournament, buys himself in again and follows to the next table', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const id = await write('rpc/create_online_tournament', {
    p_tournament: {
      name: `Чужой турнир ${Date.now()}`,
      buy_in: 0,
      players_per_table: 2,
      starting_chips: 1500,
    },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
  })
  const tournament = { p_tournament_id: id }
  const name = `Игрок ${Date.now()}`
  const page = await arriveWithDiamonds(browser, request, name)
  const [player] = await read(`players?name=eq.${encodeURIComponent(name)}&select=id`)
  const others = await write(
    'players?select=id',
    ['Анна', 'Борис'].map((name) => ({ name, bot_kind: 'test' })),
  )
  for (const one of others) await write('rpc/enter_online_tournament', { ...tournament, p_player_id: one.id })
  await page.goto(`/online-poker?tournament=${id}`)
  await page.getByRole('dialog').getByRole('button', { name: 'Участвовать бесплатно' }).click()
  // The entry has to be stored before the start below, because seats are given to those who are
  // registered by then.
  await expect(page.getByRole('dialog').getByText('Зарегистрирован', { exact: true })).toBeVisible()
  await write('rpc/start_online_tournament_with_seating', tournament)
  // The site's own game server would deal here, too.
  await write('rpc/steer_online_tournament', { ...tournament, p_action: 'pause' })
  // Three entrants at two seats a table need two tables. The one he was given is looked up here,
  // and the one that is left becomes the table he is moved to later.
  const [{ table_id: first }] = await read(
    `online_poker_tournament_participants?tournament_id=eq.${id}&player_id=eq.${player.id}&select=table_id`,
  )
  const [{ id: next }] = await read(`poker_tables?tournament_id=eq.${id}&id=neq.${first}&select=id`)

  const server = await openOtherGameServer()
  await server.invite(page.context())
  // Who has lost everything is known there to servers that keep their books with the backend.
  await page.route(/process_online_tournament_rebuy/, (route) =>
    route.fulfill({ json: { success: true, error: null, new_chips: 2500 } }),
  )
  await page.goto(`/table/${first}`)
  await press(page, 'All-In')
  // In a tournament the stack comes from starting_chips, so the page joins with 1500 and no choice
  // of a buy-in.
  expect(server.heard[0]).toMatchObject({ type: 'join_table', buyIn: 1500 })
  await expect(openCards(page)).toBeVisible()
  // The hand has to be lost before the rebuy is offered. The stack of 2 500 expected after it
  // agrees with new_chips in the answer given above.
  server.pay(false)
  server.offerRebuy()
  await expect(page.getByText('Вы выбыли!')).toBeVisible()
  await press(page, 'Ребай')
  await expect(own(page)).toContainText('2 500')

  // The server names the next table, and the page has to go there by itself: the test only waits
  // for the address and then plays on. The 2 500 he brings along are doubled to 5 000, which shows
  // that the stack came with him.
  server.breakTable(next)
  await expect(page.getByText('Вас пересадили за другой стол')).toBeVisible()
  await expect(page).toHaveURL(new RegExp(next))
  await press(page, 'All-In')
  await expect(openCards(page)).toBeVisible()
  server.pay(true)
  await expect(own(page)).toContainText('5 000')

  // With both others out he is the last one left, and first place is shown to him on the page he
  // already has open.
  for (const one of others)
    await write('rpc/eliminate_online_tournament_player', { ...tournament, p_player_id: one.id })
  await expect(page.getByRole('heading', { name: '1-е место!' })).toBeVisible()
  server.close()
})
