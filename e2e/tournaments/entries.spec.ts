/*
 * Takes a knockout tournament of thirty from a pasted list to its ratings, with two directors
 * working on it in separate windows. What one does is awaited in the other's window before the
 * next step builds on it, and the backend serves for setting up, for the many plain eliminations
 * and for the final count. Stacks, places and knockouts add up over the whole test, so an extra or
 * a missing step early on shows in the figures at the end.
 */
import { signInToBackend } from '../backend.ts'
import { eliminate, nameKnocker, openDirectorPanel, rowOf } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

const PLAYERS = 30

interface Entry {
  player_id: string
  final_position: number
  player: { name: string }
}

const openTab = (page: Page, name: string | RegExp) => page.getByRole('tab', { name }).click()

test('two directors bring thirty players from a pasted list to their places', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const [{ id }] = await write('tournaments', {
    name: 'Нокаут на тридцать',
    start_time: new Date().toISOString(),
    status: 'running',
    tournament_format: 'knockout',
    knockout_bounty: 50,
    participation_fee: 1000,
    reentry_fee: 1000,
    additional_fee: 500,
    starting_chips: 10_000,
    reentry_chips: 10_000,
    additional_chips: 15_000,
    current_level: 1,
    additional_level: 1,
    max_players: PLAYERS,
  })
  const readEntries = (): Promise<Entry[]> =>
    read(`tournament_registrations?select=*,player:players(name)&tournament_id=eq.${id}&order=final_position`)

  // One sits at a desk, the other walks through the hall with his phone.
  const [first, second] = await Promise.all([
    openDirectorPanel(browser, id),
    openDirectorPanel(browser, id, PHONE),
  ])
  const mark = Date.now()
  // The numbers run from 10 to 39, two digits throughout, so no name is the beginning of another
  // and a row found by its text is the right one.
  const names = Array.from({ length: PLAYERS }, (_, index) => `Гость ${mark}-${index + 10}`)
  names[0] = `Макс "Туз" 100% ${mark}`

  await openTab(first, 'Регистрация')
  // The first name comes twice, two lines are blank and the breaks are CRLF. That leaves 31
  // different names for 30 places: only the last is over the limit, and neither the repetition nor
  // the blanks count as errors below.
  await first.getByLabel('Список игроков').fill([names[0], '', ...names, '  ', 'Лишний'].join('\r\n'))
  await first.getByRole('button', { name: 'Зарегистрировать всех' }).click()
  const full = first.getByRole('dialog', { name: 'Мероприятие заполнено' })
  await expect(full.getByRole('button', { name: `Поднять лимит до ${PLAYERS + 1} и добавить` })).toBeVisible()
  await full.getByRole('button', { name: 'Не добавлять' }).click()
  await expect(first.getByText(`Зарегистрировано: ${PLAYERS}, Ошибок: 1`)).toBeVisible()

  await openTab(second, `Ожидают (${PLAYERS})`)
  await second.getByRole('button', { name: `Все (${PLAYERS})` }).click()
  await Promise.all([first, second].map((page) => openTab(page, `Активные (${PLAYERS})`)))

  const [winner = '', rival = '', ...others] = names
  // The add-on brings 15 000 to the 10 000 he began with, hence the 25 000 checked further down.
  await rowOf(first, winner).getByRole('button', { name: 'Доп. набор', exact: true }).click()
  // Whoever has pressed a stack and leaves it changes nothing, whatever came to it meanwhile.
  const stack = rowOf(first, rival).getByTitle('Изменить стек')
  await stack.click()
  // The re-entry adds 10 000 to the rival's 10 000 while his stack is still open for editing in
  // the first window. The new count is awaited there before the field is left, because leaving it
  // earlier would prove nothing about an outdated value being written back.
  await rowOf(second, rival).getByRole('button', { name: 'Re-entry', exact: true }).click()
  await nameKnocker(second, winner)
  await expect(rowOf(first, rival)).toContainText('Re+Доп 1 (1 + 0)')
  await rowOf(first, rival).getByRole('textbox', { name: 'Стек' }).blur()
  await expect(stack).toHaveText('20 000')
  await expect(rowOf(second, winner)).toContainText('25 000')

  // A slip of the finger is taken back from its message, knockout and all.
  await eliminate(second, rival, winner)
  await second.getByRole('button', { name: 'Вернуть в игру' }).click()
  await expect(first.getByRole('tab', { name: `Активные (${PLAYERS})` })).toBeVisible()
  await expect(rowOf(first, winner)).toContainText('25 000')

  // Both press at once for the same player: he goes out once, and the one who came second is told.
  const [loser = '', ...rest] = others
  await Promise.all([eliminate(first, loser, winner), eliminate(second, loser, rival)])
  // Which of the two comes second is left to chance, so the message may appear in either window
  // and one is enough.
  await Promise.any([first, second].map((page) => expect(page.getByText('Игрок уже выбыл')).toBeVisible()))

  // The many in between go out the same way, only without the windows.
  const playerIds = new Map((await readEntries()).map((entry) => [entry.player.name, entry.player_id]))
  // One after another, since the order of going out decides the places: sent at once, the 27 would
  // finish in an order nobody could predict.
  for (const name of rest)
    await write('rpc/eliminate_player', {
      p_tournament_id: id,
      p_player_id: playerIds.get(name),
      p_knocker_id: playerIds.get(winner),
    })
  await expect(second.getByRole('tab', { name: 'Активные (2)' })).toBeVisible()
  // Of two left it can only have been the other, who is marked already.
  await rowOf(second, rival).getByRole('button', { name: 'Исключить' }).click()
  await second.getByRole('button', { name: '🥊 Подтвердить нокаут' }).click()
  await expect(second.getByText('Остался один игрок')).toBeVisible()

  await openTab(first, 'Завершение')
  await first.getByRole('button', { name: 'Завершить турнир' }).click()
  await expect(first.getByText('Рейтинги обновлены', { exact: true })).toBeVisible()

  const entries = await readEntries()
  expect(entries.map((entry) => entry.final_position)).toEqual(names.map((_, index) => index + 1))
  // Whoever went out first stands last: the loser is 30th, the others follow in reverse, and the
  // two who were left lead.
  expect(entries.map((entry) => entry.player.name)).toEqual([winner, rival, ...rest.reverse(), loser])
  // There are 29 eliminations and the knockout that came with the rival's re-entry, 30 together.
  // The one taken back has left no row, and the double press has left a single one.
  expect(await read(`knockouts?tournament_id=eq.${id}`)).toHaveLength(PLAYERS)

  const readResults = () =>
    read(`game_results?select=position,elo_change,elo_after&tournament_id=eq.${id}&order=position`)
  const results = await readResults()
  expect(results).toHaveLength(PLAYERS)
  await first.getByRole('button', { name: 'Пересчитать рейтинги' }).click()
  await expect(first.getByText('Турнир завершен').last()).toBeVisible()
  // Counting the ratings again must give the same figures, not add the changes a second time.
  expect(await readResults()).toEqual(results)
})
