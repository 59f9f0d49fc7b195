/*
 * Checks that several browsers with differently set clocks show the same tournament time as the
 * record in the backend. The test creates a tournament with its levels, signs in once and opens
 * three windows from that stored state. After each tap it compares the windows with the record,
 * and at the end it crashes one window to see another take over.
 */
import { type Browser, expect, type Page, test } from '@playwright/test'
import { readSettings } from '../backend/server/settings.ts'
import { type ClockRecord, secondsLeft } from '../src/tournament/clock/clock.ts'

const { backendAnonKey: apikey, demoPassword } = readSettings()
const email = 'admin@tavrello.local'

/**
 * The second level lasts ten seconds, so the test can watch it run out; the long ones around it
 * cannot end meanwhile.
 */
const LEVELS = [
  { level: 1, small_blind: 100, big_blind: 200, duration: 1200 },
  { level: 2, small_blind: 200, big_blind: 400, duration: 10 },
  { level: 3, small_blind: 300, big_blind: 600, duration: 1200 },
]

/** What a browser remembers of a director who has chosen this tournament. */
async function signIn(browser: Browser, tournament: string) {
  const context = await browser.newContext()
  const page = await context.newPage()
  // The page has to be open before the next step, because localStorage belongs to the origin of
  // the loaded page.
  await page.goto('/auth')
  await page.evaluate((id) => localStorage.setItem('selectedTournamentId', id), tournament)
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(demoPassword)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  // Leaving the sign-in page shows that the sign-in went through; a state taken earlier could lack
  // the session.
  await expect(page).not.toHaveURL(/auth/)
  const storageState = await context.storageState()
  await context.close()
  return storageState
}

/** What a window shows, with the true time of looking. */
const look = (page: Page) =>
  page.evaluate(() => {
    // A timer of 19:58 gives 19 and 58, and so 1198 seconds. Without a timer on the page both stay
    // 0.
    const [minutes = 0, seconds = 0] =
      document.querySelector('[role=timer]')?.textContent?.split(':').map(Number) ?? []
    const level = document.querySelector('[role=timer]')?.previousElementSibling?.textContent
    // Built from performance and not from Date.now, which openWindow shifts, so this time stays
    // true on a device whose clock is wrong.
    return { level, seconds: minutes * 60 + seconds, at: performance.timeOrigin + performance.now() }
  })

test('three devices and the record keep one clock, whoever taps and whoever disappears', async ({
  browser,
  request,
}) => {
  test.setTimeout(180_000)
  const signedIn = await request.post('/auth/v1/token?grant_type=password', {
    headers: { apikey },
    data: { email, password: demoPassword },
  })
  const { access_token } = await signedIn.json()
  const headers = { apikey, Authorization: `Bearer ${access_token}`, Prefer: 'return=representation' }
  const created = await request.post('/rest/v1/tournaments', {
    headers,
    data: { name: 'Часы', start_time: new Date().toISOString(), status: 'registration' },
  })
  // The insert answers with a list of the rows created, here a single one.
  const [{ id }] = await created.json()
  const data = LEVELS.map((level) => ({ ...level, tournament_id: id }))
  await request.post('/rest/v1/blind_levels', { headers, data })

  const storageState = await signIn(browser, id)
  /** A window on a device whose own clock is ahead by so many seconds. */
  async function openWindow(width: number, secondsAhead: number) {
    const context = await browser.newContext({ storageState, viewport: { width, height: 800 } })
    const page = await context.newPage()
    // Runs before the page's own scripts, so they never see the unshifted Date.now. The original
    // is bound first, as the replacement would otherwise call itself.
    await page.addInitScript((ahead) => {
      const now = Date.now.bind(Date)
      Date.now = () => now() + ahead * 1000
    }, secondsAhead)
    await page.goto('/vovivudu')
    await expect(page.getByRole('timer')).toBeVisible({ timeout: 15_000 })
    return page
  }
  // One device is a minute ahead, one is right and one is 75 seconds behind, each far beyond the
  // one second that agreeOn tolerates.
  const phone = await openWindow(390, 60)
  const desktop = await openWindow(1280, 0)
  const tablet = await openWindow(800, -75)
  let windows = [phone, desktop, tablet]

  /** All windows show this level, and to the second what the record says. */
  async function agreeOn(level: number, status = 'running') {
    // Repeats the whole comparison, with a fresh record each time, until it holds or twenty
    // seconds have passed, since a tap needs a moment to reach the other windows.
    await expect(async () => {
      const [row]: (ClockRecord & { status: string })[] = await (
        await request.get(`/rest/v1/tournaments?id=eq.${id}`, { headers })
      ).json()
      expect(row).toMatchObject({ status, current_level: level })
      for (const shown of await Promise.all(windows.map(look))) {
        expect(shown.level).toBe(`Уровень ${level}`)
        // The record is worked out for the moment at which the window was read, so the time
        // between the two requests does not count. A window showing 1198 where the record gives
        // 1199 is off by -1 and passes.
        const off = shown.seconds - secondsLeft(row as ClockRecord, shown.at, 1200)
        expect(Math.abs(off)).toBeLessThanOrEqual(1)
      }
    }).toPass({ timeout: 20_000 })
  }
  const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

  await tap(phone, 'Старт')
  await agreeOn(1)
  await tap(desktop, 'Пауза')
  await agreeOn(1)
  // Read while the clock is paused, so the number holds still until the minute is taken off.
  const stopped = await look(tablet)
  await tap(tablet, '-1 мин')
  await tap(phone, 'Старт')
  await agreeOn(1)
  // At most, not exactly, because the clock runs again: from 1195 it must now show 1135 or less.
  expect((await look(desktop)).seconds).toBeLessThanOrEqual(stopped.seconds - 60)

  // The second level is over in seconds, and the third begins by itself.
  await tap(tablet, 'Следующий уровень')
  await agreeOn(2)
  // Nobody taps here; the twenty seconds of agreeOn leave room for the ten of the second level.
  await agreeOn(3)

  // The tablet drives the clock and goes down without a word.
  const devTools = await tablet.context().newCDPSession(tablet)
  // Not awaited, since a crashed page may never answer the command.
  devTools.send('Page.crash').catch(() => {})
  // The crashed window can no longer be read, so agreeOn has to leave it out from here on.
  windows = [phone, desktop]
  const driving = windows.map((page) => page.getByRole('button', { name: 'Это устройство — контроллер' }))
  // Either of the two remaining windows may take over, so one visible button is enough; this fails
  // when neither shows it in time.
  await Promise.any(driving.map((button) => expect(button).toBeVisible({ timeout: 15_000 })))
  await agreeOn(3)
})
