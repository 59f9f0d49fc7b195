import type { Browser, Page } from '@playwright/test'
import { launchBrowser, openVisit } from '../visits.ts'

/** What a screen asked of the database. */
export interface Question {
  /** Whose screen; empty for a visitor. */
  email: string
  method: string
  path: string
  body: string | null
  headers: Record<string, string>
  /** Where it was asked first. */
  screen: string
}

/** Signs somebody in, who is nobody without an email; gives his session as a browser stores it. */
export type SignIn = (url: string, email: string) => Promise<string>

/** Changes something, or answers otherwise each time. */
const LEFT_OUT =
  /rpc\/(update|open_club|create|ensure|set|store|get_live_changes|get_backend_time|get_sign_in_ways)/
/** What leads away, opens what covers the rest, or counts all rows of whole tables to tell whether they are open. */
const NOT_PRESSED =
  /^(EN|RU)\b|^Безопасность$|Sign Out|Выйти|Выход|Записаться|Свернуть|Развернуть|Ещё|Назад|Поделиться/
const TABS = 'aside button, nav button, [role=tab]'
const MOST_TABS = 60
const SEARCHES = 'input[type=search], input[placeholder*="оиск"], input[placeholder*="айти"]'
/** Fits many names in each script. */
const TYPED = 'ан'

const portal = ['', 'tournaments', 'rating', 'cross-rating', 'clans', 'calendar', 'map'].map(
  (page) => `/${page}?mode=aggregator`,
)
const SCREENS: Record<string, string[]> = {
  '': [...portal, '/', '/player/:player', '/club/:club?mode=aggregator', '/online-poker'],
  'player@tavrello.local': [
    ...portal,
    '/profile',
    '/player/:player',
    '/club/:club',
    '/online-poker',
    '/telegram',
  ],
  'director@tavrello.local': ['/club-admin', '/club-admin?tab=tournaments&tournament=:running'],
  'owner@tavrello.local': ['/club-admin', '/?subdomain=polnoch'],
  'admin@tavrello.local': [
    '/admin',
    '/vovivudu?tab=control&tournament=:running',
    '/vovivudu?tab=online-poker',
  ],
}

async function rest(page: Page) {
  await page.waitForLoadState('networkidle', { timeout: 15_000 }).catch(() => {})
  await page.waitForTimeout(300)
}

async function search(page: Page) {
  for (const field of await page.locator(SEARCHES).all()) {
    // It may have gone with the one before.
    await field.fill(TYPED, { timeout: 1000 }).catch(() => {})
    await rest(page)
    await field.fill('', { timeout: 1000 }).catch(() => {})
  }
}

/** Opens each tab of a screen, also those that come with another one. */
async function pressTabs(page: Page, told: (tab: string) => void) {
  const pressed = new Set<string>()
  while (pressed.size < MOST_TABS) {
    const labels = await page
      .locator(TABS)
      .evaluateAll((tabs) => tabs.map((tab) => tab.getAttribute('aria-label') ?? tab.textContent ?? ''))
    const next = labels.findIndex((label) => label && !pressed.has(label) && !NOT_PRESSED.test(label))
    if (next < 0) return
    pressed.add(labels[next] ?? '')
    told(labels[next] ?? '')
    await page
      .locator(TABS)
      .nth(next)
      .click({ timeout: 2000 })
      .catch(() => {})
    await rest(page)
    await search(page)
  }
}

async function lookAround(browser: Browser, url: string, email: string, screens: string[], signIn: SignIn) {
  const context = await openVisit(browser, url, await signIn(url, email))
  const page = await context.newPage()
  const asked = new Map<string, Question>()
  let screen = ''
  page.on('request', (request) => {
    const [, path] = request.url().split('/rest/v1/')
    const method = request.method()
    if (
      !path ||
      !/GET|HEAD|POST/.test(method) ||
      (method === 'POST' && !path.startsWith('rpc/')) ||
      LEFT_OUT.test(path)
    )
      return
    const { prefer = '', range = '', 'x-named': named = '' } = request.headers()
    const headers = { prefer, range, 'x-named': named }
    const body = request.postData()
    const key = [method, path, body].join(' ')
    if (!asked.has(key)) asked.set(key, { email, method, path, body, headers, screen })
  })
  for (const address of screens) {
    screen = address
    await page.goto(address)
    await rest(page)
    await search(page)
    await pressTabs(page, (tab) => {
      screen = `${address} ${tab}`
    })
  }
  await context.close()
  return [...asked.values()]
}

/** Everybody goes through his screens, presses all tabs and types into each search. `ids` stand for the names in addresses. */
export async function collectQuestions(
  url: string,
  ids: Record<string, string>,
  signIn: SignIn,
): Promise<Question[]> {
  const browser = await launchBrowser()
  const fill = (address: string) => address.replace(/:(\w+)/g, (_, name) => ids[name] ?? '')
  const people = Object.entries(SCREENS).map(([email, screens]) =>
    lookAround(browser, url, email, screens.map(fill), signIn),
  )
  const questions = (await Promise.all(people)).flat()
  await browser.close()
  // Dialogs stay closed, and whoever enters somebody asks at each letter.
  const entering = ['', 'а', 'анна', 'анна акула'].map((p_sought) => ({
    email: 'director@tavrello.local',
    method: 'POST',
    path: 'rpc/search_players',
    body: JSON.stringify({ p_sought, p_tournament_id: ids.running }),
    headers: {},
    screen: 'entering somebody',
  }))
  return [...questions, ...entering]
}
