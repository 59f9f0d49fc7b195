import { setTimeout as pause } from 'node:timers/promises'
import { type Browser, chromium, type Page } from '@playwright/test'
import { findBrowser } from '../../e2e/browser.ts'
import { accounts } from '../server/testing-database.ts'
import { type Desk, openDesk } from './night/desk.ts'
import type { Hall } from './night/hall.ts'

/**
 * The longest task of a director's screen, during which it answers no press, while a second director changes something twice a
 * second. It is counted by the processor's time, so that others on the machine don't matter, as a slow one would take for it.
 */

const SLOWER = 4
const CHANGES = 16
const CHANGE_MS = 500

const SECTIONS = ['Обзор', 'Игроки', 'Рассадка']

async function seatAll({ database }: Hall, tournament: string) {
  await database.run(
    `update tournament_registrations entry set seat_number = seat from (
       select id, row_number() over (order by created_at, id) as seat
       from tournament_registrations where tournament_id = $1) as drawn
     where drawn.id = entry.id`,
    [tournament],
  )
}

interface Traced {
  name: string
  pid: number
  tid: number
  /** Of the processor, in microseconds. */
  tdur?: number
}

/** In ms. */
function findLongest(trace: Buffer): number {
  const events: Traced[] = JSON.parse(trace.toString()).traceEvents
  const drawing = events.find(({ name }) => name === 'FunctionCall')
  const tasks = events.filter(
    ({ name, pid, tid }) => /RunTask$/.test(name) && pid === drawing?.pid && tid === drawing.tid,
  )
  return (Math.max(0, ...tasks.map(({ tdur = 0 }) => tdur)) / 1000) * SLOWER
}

async function measure(browser: Browser, page: Page, desk: Desk) {
  await browser.startTracing(page, {
    categories: ['toplevel', 'devtools.timeline', 'disabled-by-default-devtools.timeline'],
  })
  for (let nth = 0; nth < CHANGES; nth++)
    await Promise.all([pause(CHANGE_MS), nth % 4 ? desk.work() : desk.enterLatecomer()])
  await pause(CHANGE_MS)
  return findLongest(await browser.stopTracing())
}

/** `session` is what the browser of the club's head has stored. */
export async function benchBusyScreens(
  hall: Hall,
  tournament: string,
  session: { name: string; value: string },
) {
  await seatAll(hall, tournament)
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-gpu'] })
  const page = await browser.newPage({
    baseURL: hall.url,
    locale: 'ru-RU',
    serviceWorkers: 'block',
    storageState: { cookies: [], origins: [{ origin: hall.url, localStorage: [session] }] },
  })
  await page.goto(`/club-admin?tab=tournaments&tournament=${tournament}`)
  const desk = openDesk(hall, await hall.sign(accounts.owner), tournament, { nth: 1, of: 2 })
  await desk.read()
  console.log('\nWhile others press         longest task, ms')
  for (const section of SECTIONS) {
    await page
      .getByRole('navigation', { name: 'Разделы турнира' })
      .getByRole('button', { name: section })
      .click()
    if (section === 'Игроки') await page.getByRole('tab', { name: /Активные/ }).click()
    await page.getByText('Гость 0').first().waitFor({ state: 'attached' })
    await page.evaluate('new Promise(requestIdleCallback)')
    console.log(section.padEnd(28) + (await measure(browser, page, desk)).toFixed(0).padStart(10))
  }
  desk.close()
  await browser.close()
}
