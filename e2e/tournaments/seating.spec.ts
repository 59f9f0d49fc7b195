/*
 * Seats a growing and shrinking field from two windows at once, and then a latecomer who enters
 * himself. Tables have nine seats numbered straight through, so table 4 begins at seat 28 and a
 * filter on the seat number picks out a table. One window works on a plan while the other window
 * or the backend changes the players in it, and every count follows from the one before, so the
 * steps can't be rearranged. The second test takes a request to a seat, and then puts one off.
 */
import { sum } from '../../src/core/sum.ts'
import { addTournament, confirmEntries, signInToBackend } from '../backend.ts'
import { openClubTournament, openDirectorPanel } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

interface Entry {
  id: string
  player_id: string
  seat_number: number | null
  player: { name: string }
}

/**
 * A click fails if several buttons fit the name, so this also says that there is just one.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()

/** How many players the window shows at each table. */
const readTables = (page: Page) =>
  page
    .getByRole('heading', { name: /СТОЛ/ })
    .evaluateAll((headings) =>
      headings.map((heading) => Number.parseInt(heading.nextElementSibling?.textContent ?? '', 10)),
    )

test('two directors seat thirty players and bring them to the final table', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const tournament = {
    name: 'Рассадка',
    start_time: new Date().toISOString(),
    status: 'running',
    max_players: 0,
  }
  const [{ id }] = await write('tournaments', tournament)
  // Ordered by seat, with those who have none at the end, so the first rows are the lowest seats
  // of table 1.
  const readEntries = (filter = ''): Promise<Entry[]> =>
    read(
      `tournament_registrations?select=*,player:players(name)&tournament_id=eq.${id}${filter}&order=seat_number`,
    )
  const mark = Date.now()
  async function bring(from: number, to: number) {
    const people = Array.from({ length: to - from + 1 }, (_, index) => ({
      // Two digits always, so that no name is the beginning of another.
      name: `Игрок ${mark}-${String(from + index).padStart(2, '0')}`,
    }))
    await write('rpc/register_players', { p_tournament_id: id, p_people: people })
    await confirmEntries(backend, id)
  }
  async function eliminate(entries: Entry[]) {
    for (const { player_id } of entries)
      await write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: player_id })
  }

  await bring(1, 30)
  const first = await openDirectorPanel(browser, id)
  const second = await openDirectorPanel(browser, id)
  for (const page of [first, second]) await page.getByRole('tab', { name: 'Рассадка' }).click()
  // Both windows are polled until they show exactly these numbers in the order of the tables, so
  // the next step starts from the same state in each.
  const bothShow = (tables: number[]) =>
    Promise.all([first, second].map((page) => expect.poll(() => readTables(page)).toEqual(tables)))

  await press(first, 'НАЧАТЬ РАССАДКУ')
  // Thirty at four tables: no two tables differ by more than one player.
  await bothShow([8, 8, 7, 7])
  // Who comes during play has his seat at once; the other two have stood up.
  await bring(31, 32)
  // Both are taken from table 4 and named without a new seat, which leaves them in play but
  // standing. The automatic seating then brings all four tables to eight.
  for (const { player_id } of (await readEntries('&seat_number=gt.27')).slice(0, 2))
    await write('rpc/move_player_seat', { p_tournament_id: id, p_player_id: player_id })
  await press(second, 'Авто-рассадка (2)')
  await bothShow([8, 8, 8, 8])

  // While one looks at his plan, the other moves a player who is part of it.
  await eliminate((await readEntries()).slice(0, 4))
  await bothShow([4, 8, 8, 8])
  await press(first, 'Баланс')
  const moving = first
    .getByRole('region', { name: /Требуется балансировка/ })
    .getByRole('listitem')
    .last()
  // The mark and number in the row's text give the full name, by which the other window finds the
  // same player.
  const name = `Игрок ${/\d+-\d+/.exec((await moving.textContent()) ?? '')}`
  await press(second, new RegExp(name))
  await press(second, 'Переместить')
  await press(second, /^Переместить: стол 1/)
  await expect(first.getByText('План рассадки отменён')).toBeVisible()
  // The player has gone from table 4 to table 1 by hand, and nothing of the cancelled plan has
  // been carried out.
  await bothShow([5, 8, 8, 7])
  await press(first, 'Баланс')
  await press(first, 'Применить')
  // The new plan starts from the changed seats, and 28 players make seven at each table.
  await bothShow([7, 7, 7, 7])

  // Of the seven at table 4 two stay, few enough for the table to be broken up.
  await eliminate((await readEntries('&seat_number=gt.27')).slice(0, 5))
  await press(second, 'РАССАДИТЬ')
  // One of the two goes out meanwhile by mistake, and keeps the seat on which he comes back.
  const [back] = await readEntries('&seat_number=gt.27')
  const mistaken = { p_tournament_id: id, p_player_id: back?.player_id }
  await write('rpc/eliminate_player', mistaken)
  const plan = second.getByRole('region', { name: 'Расформировать стол 4' })
  // The open plan follows the elimination and counts one player instead of two.
  await expect(plan).toContainText('Предпросмотр • 1 игрок')
  await press(second, 'Применить')
  const message = second.getByRole('alert').filter({ hasText: 'Стол расформирован' })
  const undo = message.getByRole('button', { name: 'Отменить' })
  // The undo is on the screen before the player is restored, so it belongs to the seats as they
  // were without him.
  await undo.waitFor()
  await write('rpc/restore_player', mistaken)
  await undo.click()
  await expect.poll(async () => (await readEntries('&seat_number=gt.27')).length).toBe(1)
  // Of 28 players five have gone out, and all 23 left still have a seat: the undo and the return
  // haven't cost anybody his.
  expect(await readEntries('&seat_number=gt.0')).toHaveLength(23)
  // Who is back may sit where the next plan would seat another one.
  await expect.poll(async () => sum(await readTables(second))).toBe(23)
  await press(second, 'РАССАДИТЬ')
  await press(second, 'Применить')
  await expect.poll(async () => (await readEntries('&seat_number=gt.27')).length).toBe(0)

  // The nine lowest seats stay, as many as one table holds.
  await eliminate((await readEntries('&seat_number=gt.0')).slice(9))
  await press(first, 'ФИНАЛЬНЫЙ СТОЛ')
  await press(first, 'Применить')
  await bothShow([9])
  const seats = (await readEntries('&seat_number=gt.0')).map((entry) => entry.seat_number)
  // The final table uses its seats from 1 to 9 without a gap.
  expect(seats).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
})

test('who enters himself while the others play is heard by the director, who seats him now or later', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { accountId, read, write } = backend
  const name = `Опоздавший ${Date.now()}`
  const { id } = await addTournament(backend, name, { status: 'running', max_players: 0 })
  const p_people = Array.from({ length: 10 }, (_, index) => ({ name: `${name}-${index}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  const entered = await confirmEntries(backend, id)
  // Seats 5 to 14 put five players at each of two tables, 5 to 9 at the first and 10 to 14 at the
  // second, and leave room at both.
  const p_seats = entered.map(({ player_id }, index) => ({ player_id, seat_number: index + 5 }))
  await write('rpc/assign_tournament_seats', { p_tournament_id: id, p_seats, p_players_per_table: 9 })
  const [player] = await read(`players?user_id=eq.${accountId}&select=id`)
  const own = { p_tournament_id: id, p_player_id: player.id }
  const readOwn = async () => {
    const [entry] = await read(`tournament_registrations?tournament_id=eq.${id}&player_id=eq.${player.id}`)
    // The seat is turned into a table: 9 gives 1 and 10 gives 2. Without a seat the null is kept,
    // which the last check relies on.
    return [entry.status, entry.seat_number && Math.ceil(entry.seat_number / 9)]
  }

  const desk = await openClubTournament(browser, 'director@tavrello.local', name)
  await expect(desk.getByRole('region', { name: 'Панель управления' })).toBeVisible()
  // Beside the clock, also on a small laptop and on a tablet.
  for (const [width, height] of [
    [1100, 750],
    [820, 1180],
  ] as const) {
    await desk.setViewportSize({ width, height })
    await expect(desk.getByRole('heading', { name: 'Стол 1' })).toBeInViewport()
    for (const name of ['Завершить', 'Баланс', 'Очистить'])
      await expect(desk.getByRole('button', { name, exact: true })).toBeInViewport()
  }
  // The backend's own account enters its own player here, which reaches the director as a request
  // rather than as a confirmed entry.
  await write('rpc/register_tournament_safe', own)
  await expect(desk.getByText('Новый запрос: Поздняя регистрация')).toBeVisible()
  await press(desk, 'К запросам')
  await press(desk, 'Посадить')
  // With five at both tables he is put at the first.
  await expect.poll(readOwn).toEqual(['playing', 1])
  await expect(desk.getByRole('dialog')).toBeHidden()

  // Leaving and entering again makes a fresh request, so the other answer can be tried with the
  // same player.
  await write('rpc/remove_tournament_registration', own)
  await write('rpc/register_tournament_safe', own)
  await press(desk, 'К запросам')
  await press(desk, 'Позже')
  await expect(desk.getByRole('tab', { name: 'Регистрация (1)' })).toBeVisible()
  await expect(desk.getByRole('button', { name: /Запросы/ })).toHaveCount(0)
  // Putting him off closes the request without deciding it: he stays registered, has no seat and
  // waits in the registration tab.
  expect(await readOwn()).toEqual(['registered', null])
})
