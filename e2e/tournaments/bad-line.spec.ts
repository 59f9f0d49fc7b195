/*
 * Plays one tournament of six people on a hall screen, a director's panel and a player's phone,
 * each behind a line of its own that can be cut or made to forget. Pauses and knock-outs are
 * written straight to the backend, so the screens have to learn of them from outside. The first
 * round breaks the lines in different ways and blocks the director's requests; the second cuts all
 * three and lets the first attempts to catch up fail. After both, the screens must show the same
 * count, and the record must keep the stopped clock.
 */
import { signIn } from '../accounts.ts'
import { addTournament, confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { openLine } from '../line.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

/** Nobody in the hall waits for longer before he asks the director. On a busy machine all takes twice as long. */
const SOON = { timeout: 20_000 }

test('hall, director and phone show what others have done, whatever becomes of their connections', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const name = `Плохая связь ${Date.now()}`
  const { id } = await addTournament(backend, name, { clan_id: null, is_published: true })
  await writeLevels(write, id, 2)
  const [own] = await read('players?name=eq.Павел Ривер&select=id')
  await write('tournament_registrations', { tournament_id: id, player_id: own.id })
  const p_people = [1, 2, 3, 4, 5].map((number) => ({ name: `${number} ${name}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  // The first confirmed entry stays out of `others`, so knockOut can't take it. It takes from the
  // end of the list: two calls bring six players to five and then to four.
  const [, ...others] = await confirmEntries(backend, id)
  await write('rpc/start_tournament', { tournament_id_param: id })

  const lines = [await openLine(), await openLine(), await openLine()] as const
  const [hallLine, directorLine, phoneLine] = lines
  const hall = await browser.newPage({ baseURL: hallLine.url })
  await hall.goto(`/external-timer?tournamentId=${id}`)
  const director = await openDirectorPanel(browser, id, { baseURL: directorLine.url })
  const phone = await browser.newPage({ ...PHONE, baseURL: phoneLine.url })
  await signIn(phone, 'player@tavrello.local')
  await phone.goto('/profile')
  await phone.getByRole('article', { name }).getByRole('button', { name: 'Лобби игрока' }).click()
  const screens = [hall, director, phone]

  const knockOut = () =>
    write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: others.pop()?.player_id })
  async function showPlaying(count: number) {
    await expect(hall.getByRole('banner').getByText(new RegExp(`^${count} игрок`))).toBeVisible(SOON)
    await expect(director.getByRole('tab', { name: `Активные (${count})` })).toBeVisible(SOON)
    await expect(phone.getByText(`${count}/6`)).toBeVisible(SOON)
  }
  await showPlaying(6)
  await expect(director.getByRole('button', { name: 'Это устройство — контроллер' })).toBeVisible()

  // For a while the device that controls the clock is only told things, and can't ask for any.
  await director.route('**/rest/v1/**', (route) => route.abort())
  directorLine.cut()
  for (const line of [hallLine, phoneLine]) line.forget()
  await write('rpc/pause_tournament', { tournament_id_param: id })
  await knockOut()
  const [{ timer_remaining }] = await read(`tournaments?id=eq.${id}`)
  // Minutes and seconds are cut out of an ISO time: 1190 seconds give 00:19:50, and characters 14
  // to 18 are 19:50. Hours would be lost, so this holds for less than an hour.
  const stoppedAt = new Date(timer_remaining * 1000).toISOString().slice(14, 19)
  await expect(director.getByText('Оффлайн-режим')).toBeVisible()
  await director.waitForTimeout(3000)
  await director.unroute('**/rest/v1/**')
  for (const screen of screens) await expect(screen.getByRole('timer')).toHaveText(stoppedAt, SOON)
  await showPlaying(5)

  // The routes must stand before the lines are cut, or a screen could catch up at its first
  // attempt.
  await Promise.all(screens.map(failToCatchUp))
  for (const line of lines) line.cut()
  await knockOut()
  await showPlaying(4)
  expect((await read(`tournaments?id=eq.${id}`))[0]).toMatchObject({ status: 'paused', timer_remaining })
  for (const line of lines) line.close()
})

/** The first two questions about what was missed get no answer. */
const failToCatchUp = (page: Page) =>
  page.route('**/rpc/get_live_changes', (route) => route.abort(), { times: 2 })
