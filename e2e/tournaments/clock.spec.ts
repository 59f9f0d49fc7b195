/*
 * Runs the tournament clock from several windows at once and compares what they show with the
 * record or with one another. Most checks go through look, which reads level and seconds off the
 * page together with the moment of reading. The tests then disturb the windows: their own clocks
 * are wrong, one crashes, sockets are closed, the connection goes, answers are held back or the
 * page is reloaded. Checks are repeated until they hold, because a change needs time to reach the
 * other windows.
 */
import { type ClockColumns, secondsLeft } from '../../src/tournament/clock/clock.ts'
import { addTournament, confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament, openDirectorPanel } from '../director.ts'
import { expect, IN_A_MONTH, type Page, test } from '../test.ts'

test.use({ serviceWorkers: 'allow' })

/**
 * The ten seconds of the second level let a test see it run out by itself. Tests that need a level
 * to last take the first or the third.
 */
const LEVELS = [
  { level: 1, small_blind: 100, big_blind: 200, duration: 1200 },
  { level: 2, small_blind: 200, big_blind: 400, duration: 10 },
  { level: 3, small_blind: 300, big_blind: 600, duration: 1200 },
]

/** What a window shows, with the true time of looking. */
const look = (page: Page) =>
  page.evaluate(() => {
    // A timer of 19:58 gives 19 and 58, and so 1198 seconds. Without a timer on the page both
    // parts are 0.
    const [minutes = 0, seconds = 0] =
      document.querySelector('[role=timer]')?.textContent?.split(':').map(Number) ?? []
    const level = document.querySelector('[role=timer]')?.previousElementSibling?.textContent
    // The performance clock isn't touched by the shifted Date.now of openWindow, so `at` is
    // comparable between windows whose clocks disagree.
    return { level, seconds: minutes * 60 + seconds, at: performance.timeOrigin + performance.now() }
  })

/** As quick as a person who has seen the button; a quicker tap was meant for what stood there before. */
async function tap(page: Page, name: string) {
  const button = page.getByRole('button', { name, exact: true })
  await button.waitFor()
  await page.waitForTimeout(1000)
  await button.click()
}

test('three devices and the record keep one clock, whoever taps and whoever disappears', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const tournament = { name: 'Часы', start_time: new Date().toISOString(), status: 'registration' }
  const [{ id }] = await write('tournaments', tournament)
  await write(
    'blind_levels',
    LEVELS.map((level) => ({ ...level, tournament_id: id })),
  )

  /** A window on a device whose own clock is ahead by so many seconds. */
  async function openWindow(width: number, secondsAhead: number) {
    const page = await openDirectorPanel(browser, id, { viewport: { width, height: 800 } })
    // The script runs from the next load on, hence the reload after it. The real Date.now is bound
    // before it is replaced; otherwise the new one would call itself without end.
    await page.addInitScript((ahead) => {
      const now = Date.now.bind(Date)
      Date.now = () => now() + ahead * 1000
    }, secondsAhead)
    await page.reload()
    await expect(page.getByRole('timer')).toBeVisible()
    return page
  }
  const phone = await openWindow(390, 60)
  const desktop = await openWindow(1280, 0)
  const tablet = await openWindow(800, -75)
  // agreeOn reads this list anew at each attempt, so a window that is gone has to be taken out
  // before the next call.
  let windows = [phone, desktop, tablet]

  /** All windows show this level, and to the second what the record says. */
  async function agreeOn(level: number, status = 'running') {
    // The record is read before the windows are. If something changes in between, this attempt
    // fails and the whole block is tried again with a fresh row.
    await expect(async () => {
      const [row]: (ClockColumns & { status: string })[] = await read(`tournaments?id=eq.${id}`)
      expect(row).toMatchObject({ status, current_level: level })
      for (const shown of await Promise.all(windows.map(look))) {
        expect(shown.level).toBe(`Уровень ${level}`)
        // The time left is worked out for the moment at which this window was read, so it doesn't
        // matter that the row was fetched earlier. A second either way is allowed.
        const off = shown.seconds - secondsLeft(row as ClockColumns, shown.at)
        expect(Math.abs(off)).toBeLessThanOrEqual(1)
      }
    }).toPass()
  }
  await tap(phone, 'Начать')
  await agreeOn(1)
  await tap(desktop, 'Пауза')
  // The status asked for is still 'running': this button stops the clock, and the tournament isn't
  // expected to become paused.
  await agreeOn(1)
  // Once the tablet offers to go on, it knows of the stop, and its reading is that of a standing
  // clock. With 1190 seconds there, the desktop may later show 1130 at most.
  await tablet.getByRole('button', { name: 'Продолжить', exact: true }).waitFor()
  const stopped = await look(tablet)
  await tap(tablet, '-1 мин')
  await tap(phone, 'Продолжить')
  await agreeOn(1)
  expect((await look(desktop)).seconds).toBeLessThanOrEqual(stopped.seconds - 60)

  // The second level is over in seconds, and the third begins by itself.
  await tap(tablet, 'Следующий уровень (LVL)')
  await agreeOn(2)
  await agreeOn(3)

  // The tablet controls the clock and crashes.
  const devTools = await tablet.context().newCDPSession(tablet)
  // A crashed page may never answer, so the command isn't awaited, and its failure is swallowed to
  // keep it from failing the test.
  devTools.send('Page.crash').catch(() => {})
  windows = [phone, desktop]
  const controllers = windows.map((page) => page.getByRole('button', { name: 'Это устройство — контроллер' }))
  // Either of the two that are left may take over, so one visible button is enough.
  await Promise.any(controllers.map((button) => expect(button).toBeVisible()))
  await agreeOn(3)
})

test('a device whose network blocks what is told live keeps the clock of the hall, and stops it where it is', async ({
  browser,
  request,
}) => {
  const { write } = await signInToBackend(request)
  const tournament = { name: 'Глухая сеть', start_time: new Date().toISOString(), status: 'registration' }
  const [{ id }] = await write('tournaments', tournament)
  // The ten-second level is left out and the last one becomes level 2, so no level ends by itself
  // during this test.
  await write(
    'blind_levels',
    [LEVELS[0], LEVELS[2]].map((level, index) => ({ ...level, level: index + 1, tournament_id: id })),
  )
  const hall = await openDirectorPanel(browser, id)
  const deaf = await openDirectorPanel(browser, id)
  // The route catches sockets that are opened after it is set. The reload makes the page open its
  // own anew, and each is closed at once.
  await deaf.context().routeWebSocket(/./, (line) => line.close())
  await deaf.reload()
  await tap(hall, 'Начать')
  await tap(hall, 'Следующий уровень (LVL)')
  await tap(hall, '-1 мин')
  // The two windows must agree to a second, but the expected value has a margin for the time the
  // taps take: 1140 accepts 1111 to 1169. It is 1200 less one minute, and 1080 is 1200 less two.
  const agree = (seconds: number) =>
    expect(async () => {
      const [one, other] = [await look(hall), await look(deaf)]
      expect(other.level).toBe('Уровень 2')
      expect(Math.abs(one.seconds - other.seconds)).toBeLessThanOrEqual(1)
      expect(Math.abs(one.seconds - seconds)).toBeLessThan(30)
    }).toPass({ timeout: 15_000 })
  await agree(1140)
  await tap(hall, '-1 мин')
  // This click comes without the second that tap waits, so the window may not have learnt of the
  // last minute yet. Its stop must not bring that minute back.
  await deaf.getByRole('button', { name: 'Пауза', exact: true }).click()
  await hall.getByRole('button', { name: 'Продолжить', exact: true }).waitFor()
  await agree(1080)
})

test('a pause without a connection reaches the others only when its director says so', async ({
  browser,
  request,
}) => {
  const { write } = await signInToBackend(request)
  const tournament = { name: 'Без связи', start_time: new Date().toISOString(), status: 'registration' }
  const [{ id }] = await write('tournaments', tournament)
  await write('blind_levels', { ...LEVELS[0], tournament_id: id })
  const phone = await openDirectorPanel(browser, id, { viewport: { width: 390, height: 800 } })
  const desktop = await openDirectorPanel(browser, id)
  const clockOf = async (page: Page) => (await look(page)).seconds
  await desktop.getByRole('button', { name: 'Начать', exact: true }).click()
  // The phone has heard of the start once it offers a pause, and only then may it lose its
  // connection.
  await phone.getByRole('button', { name: 'Пауза', exact: true }).waitFor()

  await phone.context().setOffline(true)
  await tap(phone, 'Пауза')
  await expect(phone.getByText('Нет связи: зал этого не видит')).toBeVisible()
  const stopped = await clockOf(phone)
  // The waiting pause is made five minutes older while the phone is still offline, before it can
  // be sent.
  await phone.evaluate(makeWaitingChangesOlder, 5 * 60_000)

  await phone.context().setOffline(false)
  const question = phone.getByRole('dialog', { name: 'Какие часы верны?' })
  await expect(question).toBeVisible()
  // The desktop has to run on while the question is open. If the phone stopped at 1190, this waits
  // for less than 1187, so the later return to 1190 can only come from the answer.
  await expect.poll(() => clockOf(desktop)).toBeLessThan(stopped - 3)
  // Closing it decides nothing.
  await phone.keyboard.press('Escape')
  // The dialog must first be gone and then come back without a press, which shows that the
  // conflict is still waiting.
  await expect(question).toHaveCount(0)
  await expect(question).toBeVisible()
  await question.getByRole('button', { name: 'Мои часы' }).click()
  await expect.poll(() => clockOf(desktop)).toBe(stopped)
  expect(await clockOf(phone)).toBe(stopped)
})

test('a club stops the clock without pausing its tournament, and the hall sees which, and who has won', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { write } = backend
  const name = `Два вида паузы ${Date.now()}`
  const { id } = await addTournament(backend, name, { is_published: true })
  await writeLevels(write, id, 2)
  await write('rpc/register_players', { p_tournament_id: id, p_people: [{ name: `Победитель ${name}` }] })
  await confirmEntries(backend, id)

  // Requests that a service worker handles would pass by the page's route, and the one for the
  // levels has to be held below.
  const desk = await openClubTournament(browser, 'owner@tavrello.local', name, { serviceWorkers: 'block' })
  const hall = await browser.newPage()
  await hall.goto(`/external-timer?tournamentId=${id}`)
  const state = hall.getByRole('banner')
  await expect(state).toContainText('Регистрация')
  await tap(desk, 'Начать')
  await expect(state).toContainText('LIVE')

  // Until it is known which level is played, nobody can stop another one.
  let answer = () => {}
  // The promise runs its function at once, so `answer` already releases the held request when it
  // is called further down.
  const levels = new Promise<void>((answered) => {
    answer = answered
  })
  await desk.route(/blind_levels/, async (route) => {
    await levels
    await route.continue()
  })
  await desk.reload()
  await expect(desk.getByText('Сверяем часы…')).toBeVisible()
  await expect(desk.getByRole('button', { name: 'Стоп' })).toHaveCount(0)
  answer()

  await tap(desk, 'Стоп')
  await expect(hall.getByText('Часы стоят')).toBeVisible()
  await expect(state).toContainText('LIVE')
  await tap(desk, 'Пауза')
  await expect(state).toContainText('Пауза')
  // One press ends both: the tournament is live again, and the clock that was stopped before the
  // pause doesn't stay stopped.
  await tap(desk, 'Продолжить')
  await expect(state).toContainText('LIVE')
  await expect(hall.getByText('Часы стоят')).toHaveCount(0)

  await desk.getByRole('button', { name: 'Завершить' }).click()
  await desk.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(hall.getByText(`Победитель ${name}`)).toBeVisible()
  await expect(hall.getByRole('timer')).toHaveCount(0)
})

/** As if the page had been without a connection for longer. */
async function makeWaitingChangesOlder(ms: number) {
  // This function is sent to the page as text and runs there, so it can use nothing else from this
  // module.
  const db = await new Promise<IDBDatabase>((opened) => {
    const opening = indexedDB.open('tavrello_offline')
    opening.onsuccess = () => opened(opening.result)
  })
  const store = db.transaction('offline_actions', 'readwrite').objectStore('offline_actions')
  await new Promise<void>((done) => {
    // The handler is called again after each continue, and with null behind the last entry, which
    // ends the wait. An entry stamped 900000 becomes 600000 when `ms` is 300000.
    store.openCursor().onsuccess = ({ target }) => {
      const cursor = (target as IDBRequest<IDBCursorWithValue | null>).result
      if (!cursor) return done()
      cursor.update({ ...cursor.value, timestamp: cursor.value.timestamp - ms })
      cursor.continue()
    }
  })
  // Closing lets the running transaction finish, and afterwards this connection can't block an
  // upgrade of the database.
  db.close()
}

test('a start that another director was quicker with goes on, and one by mistake is taken back where it is noticed', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const name = `Не тот турнир ${Date.now()}`
  const { id } = await addTournament(backend, name, {
    is_published: true,
    start_time: new Date(Date.now() + 3 * 86_400_000).toISOString(),
  })
  await writeLevels(backend.write, id, 2)
  const desk = await openClubTournament(browser, 'owner@tavrello.local', name)
  // Opens the question and hands back its button without pressing it, so that a test can let
  // things happen before the answer. It counts on a start that is far enough away for the question
  // to be asked.
  const start = async (page: Page) => {
    await page.getByRole('button', { name: 'Старт', exact: true }).click()
    return page.getByRole('button', { name: 'Начать сейчас' })
  }
  const late = await start(desk)
  await backend.change(`tournaments?id=eq.${id}`, { start_time: new Date().toISOString() })
  await expect(desk.getByText('только что перенесли')).toBeVisible()
  // The day is put far off again, because the phone's start needs the same question.
  await backend.change(`tournaments?id=eq.${id}`, { start_time: IN_A_MONTH })
  const phone = await openClubTournament(browser, 'director@tavrello.local', name)
  await (await start(phone)).click()
  await expect(phone.getByText('Турнир запущен!')).toBeVisible()
  // The desk must know of the phone's start before its own late answer is given. That answer then
  // meets a tournament that already runs, and has to leave it running.
  await expect(desk.getByRole('button', { name: 'Стоп' })).toHaveCount(1)
  await late.click()
  await expect(desk.getByText('Турнир уже изменил другой директор')).toBeVisible()
  await expect(desk.getByRole('button', { name: 'Стоп' })).toBeVisible()

  const takeBack = (place: Pick<Page, 'getByRole'>) => place.getByRole('button', { name: 'Отменить старт' })
  const expectStatus = (status: string) =>
    expect
      .poll(async () => (await backend.read(`tournaments?id=eq.${id}&select=status`))[0].status)
      .toBe(status)
  await takeBack(phone).click()
  await expectStatus('registration')
  await (await start(desk)).click()
  await expectStatus('running')
  // The second start is taken back from the dialog for finishing, where a director may notice that
  // he has the wrong tournament.
  await phone.getByRole('button', { name: 'Завершить' }).click()
  await takeBack(phone.getByRole('dialog')).click()
  await expectStatus('registration')
})

test('taps that have no answer yet outlive their page', async ({ browser, request }) => {
  const { read, write } = await signInToBackend(request)
  const [{ id }] = await write('tournaments', { name: 'Перезагрузка', start_time: new Date().toISOString() })
  await writeLevels(write, id)
  const page = await openDirectorPanel(browser, id)
  // The handler neither answers nor passes the request on, so both taps stay unanswered. It is
  // removed before the reload so that the new page can deliver them.
  await page.route(/store_clock/, () => {})
  for (const _ of [1, 2]) await page.getByRole('button', { name: '+1 мин' }).click()
  await page.unroute(/store_clock/)
  await page.reload()
  // Both minutes must arrive, and once each: 1200 + 2 × 60 = 1320. With one of them lost it would
  // be 1260.
  await expect
    .poll(async () => (await read(`tournaments?id=eq.${id}&select=timer_remaining`))[0].timer_remaining)
    .toBe(1320)
})
