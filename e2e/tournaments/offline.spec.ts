/*
 * Cuts a director off in three ways, by a dead network, a silent server and a session ended
 * elsewhere, and checks what he can still see and do and what reaches the server later. Before
 * each cut the tests wait until the service worker controls the page, and two of them also until
 * the needed readings are on the device. Actions done while cut off wait in a queue on the device
 * and are sent on return in the order they were made. The backend session plays the other people
 * and reads the outcome.
 */
import type { Page } from '@playwright/test'
import { readSettings } from '../../backend/server/settings.ts'
import { OFFLINE_DB_NAME } from '../../src/core/writing/device-queue.ts'
import { submitSignIn } from '../accounts.ts'
import { ADMINISTRATOR, addTournament, confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament, openDirectorPanel, openSection } from '../director.ts'
import { openProxy } from '../proxy.ts'
import { expect, test } from '../test.ts'

// The first two tests reload the page while cut off, which needs a service worker to answer in
// place of the server.
test.use({ serviceWorkers: 'allow' })

const NAMES = ['Анна', 'Борис', 'Вера', 'Глеб', 'Дина', 'Егор', 'Жора', 'Захар']

/** What the device keeps of all that was read, by its queries. */
const readKept = (page: Page) =>
  page.evaluate(async (name) => {
    // Opening a database that doesn't exist would create it, so the list is asked first. No
    // database and no readings both come out as an empty string.
    if (!(await indexedDB.databases()).some((known) => known.name === name)) return ''
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T | undefined>((resolve) => {
        request.addEventListener('success', () => resolve(request.result))
        // A failed request counts as no answer instead of an error, so a poll can go on and look
        // again.
        request.addEventListener('error', () => resolve(undefined))
      })
    const opening = indexedDB.open(name)
    // It has just been deleted, and is not to be made anew.
    opening.addEventListener('upgradeneeded', () => opening.transaction?.abort())
    const device = await answer(opening)
    const kept = device && (await answer(device.transaction('readings').objectStore('readings').getAllKeys()))
    device?.close()
    // The keys run together into one text, in which a query is found by a part of its name.
    return String(kept ?? '')
  }, OFFLINE_DB_NAME)

const waitUntilKept = (page: Page, query: string) => expect.poll(() => readKept(page)).toContain(query)

test('a director goes on without a connection, and everything arrives once', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const tournament = { name: 'Без связи', start_time: new Date().toISOString(), status: 'running' }
  const [{ id }] = await write('tournaments', { ...tournament, starting_chips: 1000, reentry_chips: 500 })
  await writeLevels(write, id)
  const mark = Date.now()
  const p_people = NAMES.map((name) => ({ name: `${name} ${mark}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  const readEntries = async () => {
    const query = `select=*,player:players(name)&tournament_id=eq.${id}&order=created_at`
    return (await read(`tournament_registrations?${query}`)) as {
      status: string
      chips: number
      reentries: number
      seat_number: number | null
      final_position: number | null
    }[]
  }
  const entered = await confirmEntries(backend, id)
  // Everybody sits but the last one.
  const p_seats = entered.slice(0, -1).map(({ player_id }, index) => ({ player_id, seat_number: index + 1 }))
  await write('rpc/assign_tournament_seats', { p_tournament_id: id, p_seats })

  const page = await openDirectorPanel(browser, id)
  const other = await openDirectorPanel(browser, id)
  const row = (name: string) => page.getByRole('listitem').filter({ hasText: `${name} ${mark}` })
  // Without control over the page the service worker couldn't serve the reload that comes while
  // the connection is off.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await page.getByRole('button', { name: 'Продолжить', exact: true }).click()
  await expect(other.getByRole('button', { name: 'Пауза' })).toBeVisible()

  await page.context().setOffline(true)
  await page.getByRole('button', { name: 'Пауза' }).click()
  await page.getByRole('tab', { name: 'Активные (8)' }).click()
  for (const name of ['Анна', 'Борис', 'Вера'])
    await row(name).getByRole('button', { name: 'Исключить' }).click()
  await page.getByRole('tab', { name: 'Выбывшие (3)' }).click()
  await row('Анна').getByRole('button', { name: 'Re-entry' }).click()
  await page.getByRole('tab', { name: 'Рассадка' }).click()
  // Two need a seat: Zakhar, who never had one, and Anna, who lost hers on going out and has come
  // back.
  await page.getByRole('button', { name: 'Авто-рассадка (2)' }).click()
  await expect(page.getByText('Без места')).toHaveCount(0)
  // The pause, three eliminations, one re-entry and the seating make six.
  await expect(page.getByText('6 действий ожидают синхронизации').last()).toBeVisible()

  await page.reload()
  // The reload shows that the queue isn't just in memory, and that its effects are laid over the
  // older readings: the clock still stands.
  await expect(page.getByText('6 действий ожидают синхронизации').last()).toBeVisible()
  await expect(page.getByRole('button', { name: 'Продолжить', exact: true })).toBeVisible()

  // Meanwhile somebody else has noticed one of the three as well, and has taken another one out of the tournament.
  const [, boris, vera] = entered
  const seen = { p_reentries: 0, p_gone_at: new Date().toISOString() }
  // Both changes reach the server before the connection returns, so the queue meets a Boris who is
  // already out and a Vera who isn't there.
  await write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: boris?.player_id, ...seen })
  await write('rpc/remove_entries', { p_tournament_id: id, p_entry_ids: [vera?.id] })
  await page.context().setOffline(false)
  // Boris being out already is what the director wanted and raises no complaint. Vera's
  // elimination has nobody to apply to and is the single failure.
  await expect(page.getByText('1 действие не удалось синхронизировать')).toBeVisible()
  await expect(
    page.getByRole('listitem').filter({ hasText: `Вера ${mark}. Игрок не участвует в турнире` }),
  ).toHaveCount(1)
  await page.getByRole('button', { name: 'Понятно' }).click()

  const stored = await readEntries()
  const field = stored.map(({ status, reentries }) => `${status} ${reentries}`)
  // In order of entry these are Anna with one re-entry, Boris, and the five nobody touched; Vera's
  // row is gone.
  expect(field).toEqual(['playing 1', 'eliminated 0', ...Array(5).fill('playing 0')])
  // Seven remaining entries of 1000 and one re-entry of 500 make 7500. A re-entry that arrived
  // twice would give 8000.
  expect(stored.reduce((sum, { chips }) => sum + chips, 0)).toBe(7500)
  // Everyone still playing has a seat, the two seated offline included, and Boris holds none.
  expect(stored.filter(({ seat_number }) => seat_number)).toHaveLength(6)
  for (const window of [page, other]) {
    await expect(window.getByRole('tab', { name: 'Активные (6)' })).toBeVisible()
    await expect(window.getByRole('button', { name: 'Продолжить', exact: true })).toBeVisible()
  }
})

test('a club’s panel and its tournament open from the device while the server is away', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const name = `За дверью ${mark}`
  const { id } = await addTournament(backend, name, { status: 'running' })
  const p_people = NAMES.map((person) => ({ name: `${person} ${mark}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  await confirmEntries(backend, id)

  const proxy = await openProxy()
  const page = await openClubTournament(browser, 'director@tavrello.local', name, { baseURL: proxy.url })
  await expect(page.getByText('Играют')).toBeVisible()
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  // The list of tournaments has to be on the device before the server goes, as the way back into
  // the tournament leads through it.
  await waitUntilKept(page, 'club-tournaments')
  // The browser still believes itself online here, unlike with a network switched off: requests go
  // out and the server behind the proxy fails to answer.
  proxy.isServerAway = true
  await page.reload()
  await expect(page.getByText('Сервер не отвечает')).toBeVisible()
  await page.getByRole('button', { name: 'Турниры' }).first().click()
  await page.getByRole('button', { name }).first().click()
  await openSection(page, 'Игроки')
  await page.getByRole('tab', { name: 'Активные (8)' }).click()
  // An order unlike that of entry, so the places below can only come from the order of the
  // presses.
  const gone = ['Вера', 'Анна', 'Захар']
  for (const person of gone)
    await page
      .getByRole('listitem')
      .filter({ hasText: `${person} ${mark}` })
      .getByRole('button', { name: 'Исключить' })
      .click()
  await expect(page.getByText('3 действия ожидают синхронизации').last()).toBeVisible()

  proxy.isServerAway = false
  const readGone = async () => {
    // The first to go out has the worst place, so counting down from it gives the order of
    // leaving: 8th, 7th, 6th of eight.
    const out = await read(
      `tournament_registrations?select=player:players(name)&tournament_id=eq.${id}&status=eq.eliminated&order=final_position.desc`,
    )
    return out.map(({ player }: { player: { name: string } }) => player.name)
  }
  // The queue is sent in its own time after the server is back, hence the polling.
  await expect.poll(readGone).toEqual(gone.map((person) => `${person} ${mark}`))
  await page.context().close()
  proxy.close()
})

test('who was signed out from elsewhere leaves nothing to read, and what waits is sent when he is back', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const mark = Date.now()
  const { id } = await addTournament(backend, `Отозван ${mark}`, { status: 'running' })
  const p_people = NAMES.map((name) => ({ name: `${name} ${mark}` }))
  await backend.write('rpc/register_players', { p_tournament_id: id, p_people })
  await confirmEntries(backend, id)
  const page = await openDirectorPanel(browser, id)
  await page.getByRole('tab', { name: 'Активные (8)' }).click()
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await waitUntilKept(page, 'tournament')
  await page.context().setOffline(true)
  await page
    .getByRole('listitem')
    .filter({ hasText: `Анна ${mark}` })
    .getByRole('button', { name: 'Исключить' })
    .click()
  await expect(page.getByText('1 действие ожидает синхронизации').last()).toBeVisible()

  const { origins } = await page.context().storageState()
  const stored = origins.flatMap(({ localStorage }) => localStorage)
  // The page's own token is taken from its local storage. Were it missing, parsing the empty
  // string would throw and stop the test here.
  const { access_token } = JSON.parse(stored.find(({ name }) => name.endsWith('-auth-token'))?.value ?? '')
  const headers = { apikey: readSettings().backendAnonKey, authorization: `Bearer ${access_token}` }
  // The session is ended from outside the page, which is offline and can't notice until its
  // connection returns.
  expect((await request.post('/auth/v1/logout?scope=local', { headers })).status()).toBe(204)
  await page.context().setOffline(false)
  await expect(page.getByLabel('Пароль')).toBeVisible()
  expect(await page.evaluate(() => localStorage.user_profile)).toBeUndefined()
  // The readings must be gone once the sign-in form is back, while the elimination still waiting
  // must outlast them for the last check.
  await expect.poll(() => readKept(page)).toBe('')
  // Somebody else uses the device meanwhile.
  await submitSignIn(page, 'player@tavrello.local')
  await expect(page.getByLabel('Пароль')).toBeHidden()
  await page.goto('/terms')
  await page.getByRole('button', { name: 'Выйти' }).click()
  await page.getByRole('link', { name: 'Войти' }).click()
  await submitSignIn(page, ADMINISTRATOR.email)
  const isOut = `tournament_registrations?select=id&tournament_id=eq.${id}&status=eq.eliminated`
  // The same account is back, and exactly one entry is out: the waiting action has been kept
  // through another person's session and then sent.
  await expect.poll(async () => (await backend.read(isOut)).length).toBe(1)
})
