/*
 * Watches the administrator's console while hands are played on the site's own game server. One
 * test sits a newcomer down among house players and compares the console's feed with what he does.
 * The other lets four bots play at two tables and counts their hands in the backend while the
 * console holds the tables together. Timing belongs to the real game here, so the steps wait for
 * texts and counts and not for fixed moments.
 */
import { arriveWithDiamonds } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, test } from '../test.ts'

test('an administrator sees a hand at the moment it is played', async ({ browser, request }) => {
  const { read } = await signInToBackend(request)
  const [table] = await read('poker_tables?name=eq.Разминка&select=id')
  // The console is open before the newcomer sits down, so that what the feed shows has to reach a
  // page that is already there.
  const director = await openDirectorPanel(browser)
  await director.getByRole('button', { name: 'Онлайн' }).first().click()
  await director.getByRole('button', { name: 'Live' }).click()

  // House players sit there and wait for somebody.
  const page = await arriveWithDiamonds(browser, request, `Новичок ${Date.now()}`)
  await page.goto(`/table/${table.id}`)
  await page
    .getByRole('button', { name: /^Сесть на место/ })
    .first()
    .click()
  await page.getByRole('button', { name: /^Сесть за стол/ }).click()

  const feed = director.getByRole('tabpanel', { name: /События/ })
  await expect(feed.getByText(/^Игрок занял место \d/).first()).toBeVisible()
  await expect(feed.getByText(/^Новая раздача #\d+/).first()).toBeVisible()
  // A newcomer may have to let the button pass, and the others think.
  await page.getByRole('button', { name: 'Fold' }).click({ timeout: 240_000 })
  // After the fold the remaining players finish the hand at their own pace, hence a limit far
  // above the usual one.
  await expect(feed.getByText(/^Раздача #\d+ завершена/).first()).toBeVisible({ timeout: 90_000 })
  await director.getByRole('tab', { name: /Столы/ }).click()
  // One of the four streets is enough, as the hand has moved on by an unknown amount when the tab
  // is opened.
  await expect(director.getByRole('listitem').filter({ hasText: 'Разминка' })).toContainText(
    /Префлоп|Флоп|Тёрн|Ривер/,
  )
})

test('tables that play hand for hand wait for each other, are dealt at together and go on by themselves again', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  // Five seconds to act and no time bank keep a hand short, so that several fit into the wait
  // below.
  const id = await write('rpc/create_online_tournament', {
    p_tournament: {
      name: 'Рука в руку',
      buy_in: 0,
      players_per_table: 2,
      action_time_seconds: 5,
      time_bank_initial: 0,
    },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 3600 }],
  })
  // Four players at two seats a table make two tables, the smallest number that can wait for each
  // other.
  const bots = await write(
    'players?select=id',
    ['Игорь', 'Жанна', 'Кирилл', 'Лиза'].map((name) => ({ name, bot_kind: 'test' })),
  )
  for (const bot of bots)
    await write('rpc/enter_online_tournament', { p_tournament_id: id, p_player_id: bot.id })
  await write('rpc/start_online_tournament_with_seating', { p_tournament_id: id })
  // Gives the number of hands dealt so far at each table. The order by name matters: two calls are
  // compared by position, so a table has to stand at the same index each time.
  const countHands = async () => {
    const tables = await read(
      `poker_tables?tournament_id=eq.${id}&select=hands:poker_hands(count)&order=name`,
    )
    return tables.map((table: { hands: { count: number }[] }) => table.hands[0]?.count)
  }

  const page = await openDirectorPanel(browser)
  await page.getByRole('button', { name: 'Онлайн' }).first().click()
  await page.getByRole('button', { name: 'TV / ICM' }).click()
  await page
    .getByRole('button', { name: /^Рука в руку/ })
    .first()
    .click()
  await page.getByRole('switch', { name: 'H-f-H' }).click()
  await page.getByRole('switch', { name: 'Bubble' }).click()

  const deal = page.getByRole('button', { name: 'Начать раздачу' })
  await expect(deal).toBeVisible()
  // Hands may have been dealt before the switch was pressed. They are taken as the starting point,
  // so that the unequal lead of one table does not count: 4 and 7 before, 7 and 10 after, gives 3
  // new hands at both.
  const before = await countHands()
  const countNew = async () => {
    const hands = await countHands()
    return hands.map((count: number, table: number) => count - before[table])
  }
  // They begin together, and nobody has to press for it.
  await expect.poll(async () => Math.min(...(await countNew()))).toBeGreaterThan(2)
  // A reading may fall between the two deals, so a difference of one is allowed: 3 and 4 pass, 3
  // and 5 do not.
  const [one, other] = await countNew()
  expect(Math.abs(one - other)).toBeLessThan(2)

  // The same switch turns it off again, and the message confirms that before the test goes on to
  // the TV view.
  await page.getByRole('switch', { name: 'H-f-H' }).click()
  await expect(page.getByText('Hand-for-Hand отключён')).toBeVisible()

  await page.getByRole('switch', { name: 'TV Mode' }).click()
  await expect(page.getByText('CHECK', { exact: true }).first()).toBeVisible()
  // The end is set in the backend and not in the console, so the open page has to learn of it by
  // itself.
  await write('rpc/steer_online_tournament', { p_tournament_id: id, p_action: 'end' })
  await expect(page.getByText('Рука в руку · турнир завершён')).toBeVisible()
})
