/*
 * Takes a knockout evening from a pasted list of guests to the club's rating, with one director at
 * a desk and another on a phone. Most steps are pressed on one device and checked on the other.
 * The later knock-outs are written to the backend directly, because only their number and order
 * matter for tables and places. Each step builds on the count the one before it left: 18
 * registered, 23 playing, then 20, 17, 9 and 1.
 */
import { addTournament, signInToBackend, writeLevels } from '../backend.ts'
import { eliminate, nameKnocker, openClubTournament, openSection, rowOf } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

test.use({ serviceWorkers: 'allow' })

interface Entry {
  id: string
  player_id: string
  status: string
  seat_number: number | null
  reentries: number
  final_position: number | null
  player: { name: string }
}

/**
 * A string fits any part of a button's name in either case, and the first match is pressed.
 * 'Начать' would fit 'НАЧАТЬ РАССАДКУ' too, so the order of buttons on the page matters.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const openPart = (page: Page, name: string | RegExp) => page.getByRole('tab', { name }).click()

test('two directors of a club take 24 people through a tournament for 18', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const { accountId, read, write } = backend
  const mark = Date.now()
  const name = `Клубный вечер ${mark}`
  const { id, clan_id } = await addTournament(backend, name, {
    is_published: true,
    tournament_format: 'knockout',
    knockout_bounty: 50,
    participation_fee: 1000,
    reentry_fee: 1000,
    reentry_chips: 10_000,
    max_players: 18,
  })
  await writeLevels(write, id, 2)
  const readEntries = (filter = ''): Promise<Entry[]> =>
    read(
      `tournament_registrations?select=*,player:players(name)&tournament_id=eq.${id}${filter}&order=created_at`,
    )
  // The numbers run from 10 to 33, all with two digits, so no name is the beginning of another and
  // a row can be found by part of its text.
  const names = Array.from({ length: 24 }, (_, index) => `Гость ${mark}-${index + 10}`)

  const desk = await openClubTournament(browser, 'owner@tavrello.local', name)
  const hall = await openClubTournament(browser, 'director@tavrello.local', name, PHONE)

  // Eighteen find a place, the others queue up.
  await openSection(desk, 'Игроки')
  await press(desk, 'Список')
  // The list is pasted with numbers in front, as people write it. They must not end up in the
  // names, which are compared without them at the end.
  await desk.getByLabel('Список игроков').fill(names.map((one, index) => `${index + 1}. ${one}`).join('\n'))
  await press(desk, 'Добавить всех (24)')
  await expect(desk.getByText('Не поместились: 6')).toBeVisible()
  await press(desk, 'Не добавлять')
  await expect(desk.getByText('Добавлено 18 игроков')).toBeVisible()
  await desk.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).last().click()
  const late = names.slice(18)
  // One after the other, so that the queue has the order of `late` and its first name is the one
  // to get the offer.
  for (const one of late) {
    const [player] = await write('players?select=id', {
      name: one,
      bot_kind: 'test',
      user_id: accountId,
    })
    await write('tournament_queue', { tournament_id: id, player_id: player.id })
  }
  await openSection(hall, 'Игроки')
  await openPart(hall, 'Очередь (6)')
  await expect(hall.getByText('⏳')).toHaveCount(0)

  // One calls off, and his place is offered to the first who waits.
  await openPart(desk, 'Регистрация (18)')
  await rowOf(desk, names[0] ?? '')
    .getByRole('button', { name: 'Удалить' })
    .click()
  await desk.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(rowOf(hall, late[0] ?? '')).toContainText('⏳')
  // The first takes the place that was given back. The other five each raise the limit by one,
  // from 19 to 23.
  for (const [place, one] of late.entries()) {
    await rowOf(hall, one).getByRole('button', { name: 'Принять' }).click()
    // The others are more than there is room for.
    if (place) await press(hall, `Поднять лимит до ${18 + place} и добавить`)
  }
  await expect(hall.getByText('Очередь пуста')).toBeVisible()
  await press(desk, 'Подтвердить всех (23)')
  await expect(desk.getByRole('tab', { name: 'Активные (23)' })).toBeVisible()

  await openSection(desk, 'Обзор')
  await press(desk, 'Начать')
  await expect(hall.getByText('Идёт', { exact: true })).toBeVisible()
  await press(desk, 'НАЧАТЬ РАССАДКУ')
  await openSection(hall, 'Рассадка')
  await expect(hall.getByRole('button', { name: /^Стол \d, игроков 8$/ })).toHaveCount(2)
  await expect(hall.getByRole('button', { name: 'Стол 3, игроков 7' })).toBeVisible()

  // The phone loses its connection, and both go on.
  await openSection(hall, 'Игроки')
  await openPart(hall, 'Активные (23)')
  // The connection may go only after a service worker has taken over the page, which is why this
  // file lets them in.
  await hall.waitForFunction(() => navigator.serviceWorker.controller)
  await hall.context().setOffline(true)
  // The first guest has called off, so the three who will lead come from the second name on, and
  // 20 others remain.
  const [winner = '', second = '', third = '', ...others] = names.slice(1)
  await eliminate(hall, others[0] ?? '', winner)
  await eliminate(hall, others[1] ?? '', winner)
  await rowOf(hall, third).getByRole('button', { name: 'Re-entry' }).click()
  await nameKnocker(hall, second)
  // Two knock-outs and one re-entry wait on the phone. Together with the desk's knock-out they
  // make 23 - 3 = 20, since a re-entry leaves its player in the game.
  await expect(hall.getByText('3 действия ожидают синхронизации').last()).toBeVisible()
  await openSection(desk, 'Игроки')
  await openPart(desk, 'Активные (23)')
  await eliminate(desk, others[2] ?? '', second)
  await hall.context().setOffline(false)
  for (const page of [desk, hall])
    await expect(page.getByRole('tab', { name: 'Активные (20)' })).toBeVisible()

  // Those who are left fit at two tables, and later at one.
  const goOut = async (people: string[]) => {
    // Awaited one by one, because the order of going out decides the places. The last call
    // therefore names the third before the second.
    const ids = new Map((await readEntries()).map((entry) => [entry.player.name, entry.player_id]))
    for (const one of people)
      await write('rpc/eliminate_player', {
        p_tournament_id: id,
        p_player_id: ids.get(one),
        p_knocker_id: ids.get(winner),
      })
  }
  // Three more leave 17 for two tables; the eight after them leave nine for the final one.
  await goOut(others.slice(3, 6))
  await openSection(desk, 'Рассадка')
  await press(desk, 'РАССАДИТЬ')
  await press(desk, 'Применить')
  await expect(desk.getByText('Стол расформирован')).toBeVisible()
  await goOut(others.slice(6, 14))
  await press(desk, 'ФИНАЛЬНЫЙ СТОЛ')
  await press(desk, 'Применить')
  await expect.poll(async () => (await readEntries('&seat_number=gt.9')).length).toBe(0)
  await goOut([...others.slice(14), third, second])

  await openSection(hall, 'Обзор')
  await press(hall, 'Завершить турнир')
  await hall.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(hall.getByText('Турнир завершён!')).toBeVisible()
  await expect(desk.getByText('Завершён', { exact: true }).first()).toBeVisible()

  const entries = (await readEntries()).sort((a, b) => (a.final_position ?? 0) - (b.final_position ?? 0))
  expect(entries.map((entry) => entry.final_position)).toEqual(entries.map((_, index) => index + 1))
  expect(entries.slice(0, 3).map((entry) => entry.player.name)).toEqual([winner, second, third])
  const results = await read(
    `game_results?tournament_id=eq.${id}&select=position,elo_change,player_id&order=position`,
  )
  // A re-entry brings no second result: there is one row for each of the 23 people.
  expect(results).toHaveLength(23)
  // 23 entries and a re-entry make 2,400 points, and four places are paid.
  const points = results.slice(0, 5).map((result: { elo_change: number }) => result.elo_change)
  // The shares of 2,400 are 40, 27, 19 and 14 percent, which add up to the whole, and the fifth
  // place gets nothing.
  expect(points).toEqual([960, 648, 456, 336, 0])
  const [rating] = await read(`club_ratings?clan_id=eq.${clan_id}&player_id=eq.${results[0].player_id}`)
  expect(rating.elo_rating).toBe(1060)
})
