/*
 * Checks that a tournament keeps true time on devices whose clocks are wrong, are changed during
 * play or stand still in sleep. giveClock sets a page's clock off by some milliseconds, negative
 * meaning slow, while the test itself reads the true time from Date.now(). Each page is loaded or
 * reloaded after giveClock, so that the application starts under that clock. What the screens show
 * and what gets stored is then compared with the tournament's record or with the true time.
 */
import { type ClockColumns, countsFrom, secondsLeft } from '../../src/tournament/clock/clock.ts'
import { signIn } from '../accounts.ts'
import { addTournament, confirmEntries, publishTournament, signInToBackend, writeLevels } from '../backend.ts'
import { giveClock } from '../device-clock.ts'
import { openDirectorPanel, rowOf } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

// The Playwright config blocks service workers, but the second test reloads a page offline, which
// only a worker can answer.
test.use({ serviceWorkers: 'allow' })

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

/** What a window shows, with the true time of looking. */
async function look(page: Page) {
  // A text of 12:05 gives 725 seconds. Without a match the result is NaN, which fails the
  // comparison in agree, and toPass looks again.
  const [, minutes, seconds] = /(\d+):(\d+)/.exec((await page.getByRole('timer').textContent()) ?? '') ?? []
  return { seconds: Number(minutes) * 60 + Number(seconds), at: Date.now() }
}

test('no device moves a tournament, whether its clock is put right or wrong during play, or it sleeps', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write, change } = backend
  const name = `Чужие часы ${Date.now()}`
  const { id } = await addTournament(backend, name, { clan_id: null })
  await writeLevels(write, id, 12)
  // Level 2 lasts only 4 seconds, so that the laptop's sleep of 8 at the end outlasts it.
  await change(`blind_levels?tournament_id=eq.${id}&level=eq.2`, { duration: 4 })
  const [player] = await read('players?name=eq.Павел Ривер&select=id')
  const entry = { tournament_id: id, player_id: player.id, status: 'playing', chips: 10_000, seat_number: 14 }
  await write('tournament_registrations', entry)

  const laptop = await openDirectorPanel(browser, id)
  const laptopClock = await giveClock(laptop, -20 * MINUTE_MS)
  const second = await openDirectorPanel(browser, id, PHONE)
  const secondClock = await giveClock(second, HOUR_MS)
  // Both pages were opened before their clocks were set, so they start anew under them.
  await Promise.all([laptop.reload(), second.reload()])
  await laptop.getByRole('button', { name: 'Начать', exact: true }).click()
  const hall = await browser.newPage()
  const hallClock = await giveClock(hall, -3 * HOUR_MS)
  await hall.goto(`/external-timer?tournamentId=${id}`)
  const guest = await browser.newPage(PHONE)
  const guestClock = await giveClock(guest, 5 * MINUTE_MS)
  await signIn(guest, 'player@tavrello.local')
  await guest.goto('/profile')
  await guest.getByRole('article', { name }).getByRole('button', { name: 'Лобби игрока' }).click()

  const readClock = async (): Promise<ClockColumns> => (await read(`tournaments?id=eq.${id}`))[0]
  /** All screens show what the record says, to the second. */
  const agree = async () => {
    // The record is read once, and each screen is compared at its own moment of looking, so delays
    // between the four don't count. A mismatch throws, which lets toPass repeat the whole round.
    const clock = await readClock()
    for (const shown of await Promise.all([laptop, second, hall, guest].map(look)))
      expect(Math.abs(shown.seconds - secondsLeft(clock, shown.at))).toBeLessThanOrEqual(1)
  }
  await expect(agree).toPass()
  // Kept to prove that none of the changes below starts the level again.
  const { level_started_at } = await readClock()
  // Functions rather than promises, so that each clock changes only in its turn. The hall's jumps
  // three hours forward, the laptop's 20 minutes forward, the second panel's 80 minutes back and
  // the guest's 55 minutes forward.
  for (const set of [
    () => hallClock.set(0),
    () => laptopClock.set(0),
    () => secondClock.set(-20 * MINUTE_MS),
    () => guestClock.set(HOUR_MS),
  ]) {
    await set()
    // The next tick would have skipped levels.
    await laptop.waitForTimeout(1500)
    await expect(agree).toPass()
    expect(await readClock()).toMatchObject({ current_level: 1, level_started_at })
  }

  // The device that controls the clock sleeps through a level.
  await laptop.getByRole('button', { name: 'Следующий уровень' }).click()
  await expect.poll(async () => (await readClock()).current_level).toBe(2)
  // Taken only once level 2 is stored, otherwise it would be the start of level 1.
  const begun = countsFrom(await readClock())
  await laptopClock.sleep(8000)
  await expect.poll(async () => (await readClock()).current_level).toBe(3)
  // Level 3 counts from the moment when level 2 ran out, 4000 ms after its start, and not from the
  // laptop's waking after 8000.
  expect(countsFrom(await readClock())).toBe(Number(begun) + 4000)
  await expect(agree).toPass()
})

test('what was done without a connection, by a clock that is an hour slow, happened when it did', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const { id } = await addTournament(backend, `Без связи ${mark}`, { clan_id: null, status: 'running' })
  await writeLevels(write, id)
  const p_people = ['Анна', 'Борис', 'Вера'].map((name) => ({ name: `${name} ${mark}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  await confirmEntries(backend, id)

  const page = await openDirectorPanel(browser, id)
  // Until the worker controls the page, a reload without a connection would find nothing.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  const clock = await giveClock(page, 0)
  await page.reload()
  await expect(page.getByRole('tab', { name: 'Активные (3)' })).toBeVisible()
  // The connection goes first, then the clock, then the page is loaded again: it starts with a
  // wrong clock and can't ask the server for the time.
  await page.context().setOffline(true)
  await clock.set(-HOUR_MS)
  await page.reload()
  const before = Date.now()
  await page.getByRole('tab', { name: 'Активные (3)' }).click()
  await rowOf(page, 'Анна').getByRole('button', { name: 'Исключить' }).click()
  await page.getByRole('button', { name: 'Продолжить', exact: true }).click()
  // The two are the exclusion and the start of the clock, both kept on the device until the
  // connection returns.
  await expect(page.getByText('2 действия ожидают синхронизации').last()).toBeVisible()

  await page.context().setOffline(false)
  const readGone = () =>
    read(`tournament_registrations?select=eliminated_at&tournament_id=eq.${id}&status=eq.eliminated`)
  await expect.poll(readGone).toHaveLength(1)
  const [{ eliminated_at }] = await readGone()
  await expect.poll(async () => (await read(`tournaments?id=eq.${id}`))[0].level_started_at).not.toBeNull()
  const [{ level_started_at }] = await read(`tournaments?id=eq.${id}`)
  for (const at of [eliminated_at, level_started_at]) {
    // An uncorrected time would lie about an hour before the actions, far beyond the 2 seconds
    // allowed.
    expect(Date.parse(at)).toBeGreaterThan(before - 2000)
    expect(Date.parse(at)).toBeLessThan(Date.now())
  }
})

test('a page on a laptop that slept over night names the new day', async ({ page, request }) => {
  const name = `Завтрашний ${Date.now()}`
  // The Swedish locale writes dates as year-month-day, which both start_time and the address need.
  const tomorrow = new Date(Date.now() + DAY_MS).toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  // The last second of the day is still ahead at whatever hour the test runs, even after the clock
  // has moved on by a day.
  const start_time = `${tomorrow}T23:59:59+03:00`
  await publishTournament(await signInToBackend(request), name, { start_time })
  const clock = await giveClock(page, 0)
  await page.goto(`/calendar?mode=aggregator&day=${tomorrow}`)
  const row = page.getByRole('complementary').getByRole('listitem').filter({ hasText: name })
  await expect(row).toContainText('завтра')

  // The server has to name the new day too, or the page could take its own clock for a wrong one.
  await page.route('**/rpc/get_backend_time', (route) => route.fulfill({ json: Date.now() + DAY_MS }))
  await clock.set(DAY_MS)
  // Stands for the laptop's waking. The page isn't loaded again, so it has to change the word by
  // itself.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(row).toContainText('сегодня')
})
