import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, Page } from '@playwright/test'
import { accounts } from '../server/testing-database.ts'
import { type Desk, openDesk } from './night/desk.ts'
import type { Hall } from './night/hall.ts'
import { launchBrowser, openVisit } from './visits.ts'

/**
 * The longest task of a director's screen, during which it answers no press, while a second director changes something twice a
 * second. It is counted by the processor's time, so that others on the machine don't matter, as a slow one would take for it.
 */

const SLOWER = 4
const CHANGES = 16
const CHANGE_MS = 500

const SECTIONS = ['Обзор', 'Игроки', 'Рассадка']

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
  const drawing = events.find(({ name }) => name === 'Layout')
  const tasks = events.filter(
    ({ name, pid, tid }) => /RunTask$/.test(name) && pid === drawing?.pid && tid === drawing.tid,
  )
  return (Math.max(0, ...tasks.map(({ tdur = 0 }) => tdur)) / 1000) * SLOWER
}

async function measure(browser: Browser, page: Page, what: string, act: () => Promise<void>) {
  await page.evaluate('new Promise(requestIdleCallback)')
  await browser.startTracing(page, {
    categories: ['toplevel', 'devtools.timeline', 'disabled-by-default-devtools.timeline'],
  })
  await act()
  await pause(CHANGE_MS)
  const longest = findLongest(await browser.stopTracing())
  console.log(what.padEnd(28) + longest.toFixed(0).padStart(10))
}

async function work(desk: Desk) {
  for (let nth = 0; nth < CHANGES; nth++)
    await Promise.all([pause(CHANGE_MS), nth % 4 ? desk.work() : desk.enterLatecomer()])
}

/** `session` is that of the club's head. */
export async function benchBusyScreens(hall: Hall, tournament: string, session: string) {
  const browser = await launchBrowser()
  const page = await (await openVisit(browser, hall.url, session)).newPage()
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
    await page
      .getByText(/^Гость \d/)
      .first()
      .waitFor({ state: 'attached' })
    await measure(browser, page, section, () => work(desk))
  }
  const seat = page.locator('[data-seat] > button').first()
  await measure(browser, page, 'a player opens', () => seat.click())
  desk.close()
  await browser.close()
}
