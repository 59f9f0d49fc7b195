/*
 * Takes online tournaments through the administrator's panel: made by hand, paused, changed during
 * play, deleted, and played out by bots. What the panel shows is set against the backend where the
 * page alone could not prove it, as with the end of a level, the movements of diamonds and the
 * final places. Names carry the time, so that a row can be found among tournaments of other tests.
 * Play runs on the real server, hence the long limits where a hand or a whole tournament has to
 * end.
 */
import { arriveWithDiamonds } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

/**
 * Sends the form three times on purpose. The first try lacks a name and puts the cursor into that
 * field, the second lacks the blinds, and the third goes through with a preset. The dialog has to
 * keep what was entered in between, such as the fee of 0 and the limit of 8 players.
 */
async function makeTournament(page: Page, name: string) {
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Buy-in (алмазы)').fill('0')
  await dialog.getByRole('tab', { name: 'Настройки' }).click()
  await dialog.getByLabel('Макс. игроков в турнире').fill('8')
  await dialog.getByLabel('Время хода (сек)').fill('5')
  const make = dialog.getByRole('button', { name: 'Создать турнир' })
  await make.click()
  await expect(dialog.getByLabel('Название турнира')).toBeFocused()
  // Typed at the keyboard and not filled into a field, so the text arrives only because the
  // refused form has moved the focus there.
  await page.keyboard.type(name)
  await make.click()
  await expect(dialog.getByText('Настройте структуру блайндов')).toBeVisible()
  await dialog.getByRole('button', { name: 'Турбо (5 мин)' }).click()
  await make.click()
  await expect(page.getByRole('row', { name })).toBeVisible()
}

/** To the next level, as it is shown. */
const readTimeLeft = (page: Page) => page.getByText(/^ещё \d/).innerText()

test('an administrator makes an online tournament, starts and pauses it, and moves a player during a hand', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const page = await openDirectorPanel(browser)
  await page.getByRole('button', { name: 'Онлайн' }).first().click()
  const tabs = page.getByRole('navigation', { name: 'Разделы онлайн-покера' })
  await tabs.getByRole('button', { name: 'Турниры' }).click()
  const name = `Турбо ${Date.now()}`
  await makeTournament(page, name)

  await page.getByRole('button', { name: `Участники: ${name}` }).click()
  // The tournament was made in the panel, so its id is not known here. The address of the open
  // list of entries carries it, as in entries= followed by the id.
  const [, id = ''] = /entries=([\w-]+)/.exec(page.url()) ?? []
  await write('rpc/register_test_players', { p_tournament_id: id })
  await expect(page.getByRole('dialog').getByText('0 активных / 8 всего')).toBeVisible()
  // The list of entries is a step in the browser's history, so going back closes it and leaves the
  // table of tournaments.
  await page.goBack()
  await expect(page.getByRole('row', { name })).toContainText('8/8')
  await page.getByRole('button', { name: `Запустить: ${name}` }).click()
  await expect(page.getByRole('row', { name }).getByText('Идёт игра')).toBeVisible()

  await tabs.getByRole('button', { name: 'Управление' }).click()
  // Others may be playing, too; the next press is meant for this one.
  const choice = page.getByRole('combobox', { name: 'Турнир' })
  await choice.selectOption(id)
  // The page might fall back to another tournament, and the pause below would then stop that one.
  expect(await choice.inputValue()).toBe(id)
  // Gives the end of the level in milliseconds, so that two readings can be compared as numbers.
  const readLevelEnd = async () => {
    const [{ level_end_at }] = await read(`online_poker_tournaments?id=eq.${id}&select=level_end_at`)
    return Date.parse(level_end_at)
  }
  // Has to be read before the pause, as resuming sets a new end.
  const planned = await readLevelEnd()
  await page.getByRole('button', { name: 'Пауза', exact: true }).click()
  await expect(page.getByRole('button', { name: 'Возобновить', exact: true })).toBeVisible()
  // While paused the time left stands still. The same text after a reload shows that it comes from
  // what is stored and not from a clock in the page.
  const held = await readTimeLeft(page)
  await page.reload()
  expect(await readTimeLeft(page)).toBe(held)
  await page.getByRole('button', { name: 'Возобновить', exact: true }).click()
  // The button comes back when the resuming has been carried out, and the new end can be read from
  // then on.
  await expect(page.getByRole('button', { name: 'Пауза', exact: true })).toBeVisible()
  // The level ends later by as long as the pause was.
  expect(await readLevelEnd()).toBeGreaterThan(planned)

  // The move is meant to fall into a hand, so it waits until a table shows one.
  await expect(page.getByRole('img', { name: 'Идёт раздача' }).first()).toBeVisible()
  await page
    .getByRole('button', { name: /^Переместить: / })
    .first()
    .click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('combobox', { name: 'Целевой стол' }).click()
  await page.getByRole('option', { name: 'Стол 1' }).click()
  await dialog.getByRole('combobox', { name: 'Место' }).click()
  await page.getByRole('option', { name: 'Seat 9' }).click()
  await dialog.getByRole('button', { name: 'Переместить' }).click()
  // Unless the hand has ended meanwhile, he moves after it.
  const moved = page.getByRole('cell', { name: 'Стол 1, место 9' })
  // Two outcomes are right here: the note that he moves after the hand, or the new place itself if
  // the hand has just ended. Both may be on the page, hence the first of them.
  await expect(page.getByText('после раздачи: Стол 1, место 9').or(moved).first()).toBeVisible()
  // Whichever came first, he has to arrive in the end, and the limit leaves time for the hand to
  // be played out.
  await expect(moved).toBeVisible({ timeout: 90_000 })
})

test('with a deleted online tournament its fees go back', async ({ browser, request }) => {
  const { read, write } = await signInToBackend(request)
  const name = `Отменённый ${Date.now()}`
  await write('rpc/create_online_tournament', {
    p_tournament: { name, buy_in: 700 },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
  })
  const player = await arriveWithDiamonds(browser, request, `Новичок ${Date.now()}`)
  await player.goto('/online-poker')
  await player.getByRole('article', { name }).getByRole('button', { name: 'Регистрация' }).click()
  // The fee has been taken once the entry is counted, so the deletion has something to give back.
  await expect(player.getByRole('article', { name }).getByText('1/9')).toBeVisible()

  const page = await openDirectorPanel(browser)
  await page.goto('/vovivudu?tab=online-poker&section=tournaments')
  await page.getByRole('button', { name: `Удалить: ${name}` }).click()
  // The question may be put in a dialog of either role, and both are accepted.
  await page
    .getByRole('alertdialog')
    .or(page.getByRole('dialog'))
    .getByRole('button', { name: 'Удалить' })
    .click()
  await expect(page.getByText('Турнир удален')).toBeVisible()
  // The movements are found by the tournament's name in their description, which works after the
  // tournament itself is gone. Ordered by amount, the fee of -700 comes before the refund of 700.
  const movements: { amount: number }[] = await read(
    `diamond_transactions?select=amount&order=amount&description=ilike.*${encodeURIComponent(name)}`,
  )
  expect(movements.map(({ amount }) => amount)).toEqual([-700, 700])
})

test('test players are made for an online tournament, and bots play it until one has won', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const name = `Проба ${Date.now()}`
  // The antes take whole stacks, so that it is over within a few hands.
  const id = await write('rpc/create_online_tournament', {
    p_tournament: { name, buy_in: 0, starting_chips: 100, max_players: 6, players_per_table: 3 },
    p_levels: [{ level: 1, small_blind: 100, big_blind: 200, ante: 100, duration: 3600 }],
  })
  const page = await openDirectorPanel(browser)
  await page.getByRole('button', { name: 'Онлайн' }).first().click()
  const tabs = page.getByRole('navigation', { name: 'Разделы онлайн-покера' })
  await tabs.getByRole('button', { name: 'Турниры' }).click()
  await page.getByRole('button', { name: `Тестовый режим: ${name}` }).click()

  const manager = page.getByRole('dialog', { name: 'Тестовый режим' })
  // The four presses build on each other: players have to exist to be registered, be registered to
  // be seated, and be seated before bots can play for them.
  await manager.getByRole('button', { name: 'Создать' }).click()
  await manager.getByRole('button', { name: 'Зарегистрировать всех' }).click()
  await manager.getByRole('button', { name: 'Запустить' }).click()
  await manager.getByRole('button', { name: 'Подключить ботов' }).click()
  // Home takes the slider to its lowest value, the shortest pause between moves, so that the bots
  // play as fast as the panel lets them.
  await manager.getByRole('slider', { name: 'Скорость (мс)' }).press('Home')
  await expect(manager.getByText(/^6 ботов/)).toBeVisible()
  await expect(manager.getByText('ТУРНИР ЗАВЕРШЁН!')).toBeVisible({ timeout: 180_000 })
  // When it is over the bots have to be let go as well, and not stay connected to tables where
  // nobody plays.
  await expect(manager.getByText(/^0 ботов/)).toBeVisible()
  // Six players have to end on six different places. Sorted, a shared or missing place would show
  // at once: 1, 2, 3, 3, 5, 6 fails.
  const places = await read(
    `online_poker_tournament_participants?tournament_id=eq.${id}&select=finish_position&order=finish_position`,
  )
  expect(places.map((entry: { finish_position: number }) => entry.finish_position)).toEqual([
    1, 2, 3, 4, 5, 6,
  ])
})
