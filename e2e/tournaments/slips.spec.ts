/*
 * Plays one knockout tournament from registration to the results, with two accounts open on it:
 * the owner on a desktop page and a director on a phone. Slips are made through the pages and
 * undone there: double clicks, a wrong knocker, a mistaken re-entry, a wrong stack, a wrong
 * knockout without a connection. Most other knockouts then go straight to the backend, and the
 * phone closes the tournament. Stored places, chips and bounties are compared with what clean play
 * would have given. The steps build on one another, since the counters in tab names and the final
 * order depend on who is out by then.
 */
import { addTournament, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament, openSection, rowOf } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

// Lets pages register service workers, which can stand between a page and the network; the stretch
// with setOffline below runs with them permitted.
test.use({ serviceWorkers: 'allow' })

interface Entry {
  player_id: string
  seat_number: number | null
  chips: number
  final_position: number | null
  player: { name: string }
}

/**
 * Exact, because a name is otherwise matched as a substring: "Добавить" would also find "Добавить
 * участников". Where several buttons share a name, the first is taken instead of failing.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click()
/**
 * Looks for the undo inside the message that names the player, so that a message about somebody
 * else isn't hit. A changed stack uses the default label, a knockout passes its own.
 */
const takeBack = (page: Page, name: string, label = 'Отменить') =>
  page.getByRole('alert').filter({ hasText: name }).getByRole('button', { name: label }).click()

/** With the taps of a nervous finger. */
async function eliminate(page: Page, name: string, knocker: string) {
  await rowOf(page, name).getByRole('button', { name: 'Исключить' }).dblclick()
  const picker = page.getByPlaceholder('Выберите игрока...')
  const confirm = page.getByRole('button', { name: '🥊 Подтвердить нокаут' })
  await picker.waitFor()
  // A dialog that has just opened takes the focus, which closes a list that was quicker.
  await expect(async () => {
    // On a busy machine a press may count although it was given up.
    if (await confirm.isEnabled()) return
    // Each retry types the name anew to bring the list up again. The 3 seconds on the option let a
    // lost list fail early, so that the retry gets its turn.
    await picker.fill(knocker)
    await page.getByRole('option', { name: knocker, exact: true }).click({ timeout: 3000 })
  }).toPass()
  // Two clicks, but one knockout must come of them: the number of knockouts counted at the end
  // would give a second one away.
  await confirm.dblclick()
}

test('a knockout for twenty ends as it was played, whatever was pressed by mistake', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const name = `Нокаут ${mark}`
  const { id } = await addTournament(backend, name, {
    tournament_format: 'knockout',
    knockout_bounty: 50,
    reentry_chips: 10_000,
    reentry_end_level: 6,
    max_players: 20,
  })
  await writeLevels(write, id)
  // The numbers run from 10 to 28, all of two digits. Counted from 1, the name ending in "-1"
  // would also match "-10" in the text filters, which look for substrings.
  const names = Array.from({ length: 19 }, (_, index) => `Гость ${mark}-${index + 10}`)
  await write('rpc/register_players', { p_tournament_id: id, p_people: names.map((name) => ({ name })) })
  const readEntries = (): Promise<Entry[]> =>
    read(`tournament_registrations?select=*,player:players(name)&tournament_id=eq.${id}&order=final_position`)
  const readEntry = async (name: string) => (await readEntries()).find(({ player }) => player.name === name)

  const desk = await openClubTournament(browser, 'owner@tavrello.local', name)
  const phone = { viewport: { width: 390, height: 664 }, hasTouch: true }
  const hall = await openClubTournament(browser, 'director@tavrello.local', name, phone)
  await openSection(desk, 'Игроки')
  await desk.getByRole('tab', { name: 'Регистрация (19)' }).click()
  await press(desk, 'Подтвердить всех (19)')
  await openSection(desk, 'Обзор')
  await press(desk, 'Начать')
  await press(desk, 'НАЧАТЬ РАССАДКУ')
  // The seating has to be through before a late guest can be put at a table.
  await expect(desk.getByRole('button', { name: 'С3 (6)' })).toBeVisible()

  // Somebody new comes late, and sits down at once.
  const latecomer = `Поздний ${mark}`
  await openSection(hall, 'Игроки')
  await press(hall, 'Добавить участников')
  await hall.getByLabel('Сразу за стол').check()
  await hall.getByLabel('Имя нового игрока').fill(latecomer)
  await press(hall, 'Добавить')
  await expect(hall.getByText(`${latecomer} · Стол 2, место`)).toBeVisible()
  await hall.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).click()

  // Five guests get parts of their own; the remaining 14 are the crowd that goes out in the loop
  // further down.
  const [first = '', second = '', third = '', wrong = '', fourth = '', ...others] = names
  await hall.getByRole('tab', { name: 'Активные (20)' }).click()
  await eliminate(hall, first, third)
  await eliminate(hall, second, third)
  // Words about the one before would lie over the list.
  await expect(hall.getByRole('alert').filter({ hasText: second })).toBeVisible()
  await expect(hall.getByRole('alert')).toHaveCount(1)

  // The wrong one buys back in, and it is taken back.
  await desk.getByText('Выбывшие (2)').click()
  // Among those who play he is still seen for a moment.
  const out = desk.locator('details').getByRole('listitem').filter({ hasText: first })
  await out.getByRole('button', { name: 'Re-entry' }).click()
  await expect(desk.getByText('Выбывшие (1)')).toBeVisible()
  const playing = rowOf(desk, first).filter({ has: desk.getByRole('button', { name: 'Исключить' }) })
  await playing.getByRole('button', { name: 'Убрать RE' }).click()
  await expect(desk.getByRole('alert').filter({ hasText: 'снова вне игры' })).toContainText(first)
  await expect(desk.getByText('Выбывшие (2)')).toBeVisible()

  // Another one had knocked him out: brought back for that, he keeps his place.
  await out.getByRole('button', { name: 'Вернуть' }).click()
  await expect(desk.getByText('Выбывшие (1)')).toBeVisible()
  // The second player went out in between, so by time alone this one would now be 19th. The final
  // order still expects him at 20, with the bounty going to the latecomer.
  await eliminate(desk, first, latecomer)
  await expect(desk.getByText('Выбывшие (2)')).toBeVisible()

  // A stack typed as the product prints it.
  await rowOf(hall, third).getByRole('button', { name: third }).click()
  await hall.getByRole('textbox', { name: 'Стек' }).fill('55 000')
  await press(hall, 'Сохранить')
  await expect(rowOf(hall, third)).toContainText('55 000')
  await takeBack(hall, third)
  await expect(rowOf(hall, third)).not.toContainText('55 000')

  // Without a connection the wrong one goes out, comes back, and the right one goes.
  await hall.context().setOffline(true)
  await eliminate(hall, wrong, latecomer)
  await takeBack(hall, wrong, 'Вернуть в игру')
  await eliminate(hall, fourth, latecomer)
  await hall.context().setOffline(false)
  // Two were out before the connection was cut. Of the three actions made without it, the first
  // two cancel out, so the desk must arrive at 3 and not at 4.
  await expect(desk.getByText('Выбывшие (3)')).toBeVisible()

  // The many in between go out without the windows, until three are left.
  const ids = new Map((await readEntries()).map(({ player, player_id }) => [player.name, player_id]))
  // One call at a time, since their order decides the places: the first of the 14 comes 17th, the
  // last 4th.
  for (const one of others)
    await write('rpc/eliminate_player', {
      p_tournament_id: id,
      p_player_id: ids.get(one),
      p_knocker_id: ids.get(third),
    })
  await openSection(hall, 'Обзор')
  await press(hall, 'Завершить')
  const end = hall.getByRole('dialog', { name: 'Завершить турнир?' })
  // These stacks rank the last three: 120 000 is first, 55 000 second, 25 000 third. One is typed
  // without a gap, so both spellings have to be understood.
  for (const [who, stack] of [
    [wrong, '120 000'],
    [latecomer, '55 000'],
    [third, '25000'],
  ] as const)
    await end.getByLabel(`Стек: ${who}`).fill(stack)
  await end.getByRole('button', { name: 'Завершить' }).click()
  for (const page of [hall, desk])
    await expect(page.getByRole('region', { name: 'Итоги турнира' })).toContainText(wrong)

  const entries = await readEntries()
  // Winner first, so those who went out stand in reverse: three finalists, the 14 from 4 to 17,
  // then places 18, 19 and 20.
  const order = [wrong, latecomer, third, ...others.toReversed(), fourth, second, first]
  expect(entries.map(({ player }) => player.name)).toEqual(order)
  expect(entries.map((entry) => entry.final_position)).toEqual(order.map((_, index) => index + 1))
  expect((await readEntry(latecomer))?.chips).toBe(55_000)
  const knockouts: { eliminator_id: string; bounty_rps: number }[] = await read(
    `knockouts?tournament_id=eq.${id}`,
  )
  const bountiesOf = (who: string) =>
    knockouts.filter(({ eliminator_id }) => eliminator_id === ids.get(who)).map((one) => one.bounty_rps)
  expect(bountiesOf(latecomer)).toEqual([50, 50])
  // The second player and the 14 others make 15. The knockout that was first put down to this
  // knocker by mistake must not pay him.
  expect(bountiesOf(third)).toEqual(Array(others.length + 1).fill(50))
  // 2 for the latecomer and 15 for the third player make 17, so the knockouts that were taken back
  // have left no rows.
  expect(knockouts).toHaveLength(others.length + 3)
})
