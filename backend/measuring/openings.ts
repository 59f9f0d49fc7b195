/*
 * Times pages from the start of navigation until their decisive words are drawn, and prints each
 * as a multiple of a bare page's first time. `benchOpenings` starts a hall, fills it, and derives
 * the list of pages from the ids that come out. Each round visits every page twice in a fresh
 * browser context, and the least time of each visit is kept. The plain page runs under the same
 * throttling as the others, which makes the ratios comparable.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Browser, Page } from '@playwright/test'
import { addLargeClub } from '../demo/large-club.ts'
import { accounts, emailOf, type Member, PASSWORD, players } from '../server/testing-database.ts'
import { benchBusyScreens } from './busy-screens.ts'
import { holdTournament } from './night/club.ts'
import { type Hall, openHall } from './night/hall.ts'
import { launchBrowser, openSession, openVisit } from './visits.ts'

/**
 * How soon pages are of use on a cheap phone, in a browser with a slow processor on 4G: as many times as long as a plain page takes.
 * The club has two years behind it, and 300 players are in its tournament.
 */

const PLAYERS = 300
const ROUNDS = 3
/**
 * Passed to the browser as its CPU throttling rate, where 4 means a quarter of the speed.
 */
const SLOWER = 4
/** As the browser's own tools imitate 4G. */
const NETWORK = {
  offline: false,
  latency: 165,
  downloadThroughput: 1_012_500,
  uploadThroughput: 168_750,
}

type Site = Pick<Hall, 'url' | 'anonKey'>

interface Opening {
  name: string
  /**
   * Usually relative to the site, which the browser context supplies as base; the plain page gives
   * a full address and so stays on its own server.
   */
  address: string
  /** Nobody is signed in without one. */
  member?: Member
  /** What people come for. */
  words: string[]
}

async function openClub({ database, askAs, sign }: Hall) {
  const club = await database.transaction((run) => addLargeClub(run, players.owner))
  const ask = askAs(await sign(accounts.owner))
  const tournament = await holdTournament(ask, club, 'Большой вечер', [], PLAYERS)
  // Numbers the entries from 1 upwards by id, so no two share a seat, and does so before the
  // tournament starts.
  await database.run(
    `update tournament_registrations set seat_number = place
     from (select id, row_number() over (order by id) as place from tournament_registrations where tournament_id = $1) seat
     where tournament_registrations.id = seat.id`,
    [tournament],
  )
  await ask('rpc/start_tournament', { tournament_id_param: tournament })
  const { rows } = await database.run<{ id: string }>(
    `insert into poker_tables (name) values ('Стол у окна') returning id`,
  )
  // Refreshes the planner's statistics after so many inserts. PostgreSQL refuses a vacuum inside a
  // transaction block, so it can't move into the one above.
  await database.script('vacuum (analyze)')
  return { club, tournament, table: String(rows[0]?.id) }
}

/**
 * A page counts as open only when all of its words are there. The 300 is written out here, so it
 * has to change together with `PLAYERS`; a word that never appears makes the measuring fail after
 * two minutes.
 */
const openingsOf = ({ club, tournament, table }: Awaited<ReturnType<typeof openClub>>): Opening[] => [
  { name: 'a player', address: `/player/${players.owner}`, words: ['owner', 'Рейтинг'] },
  { name: "a club's page", address: `/club/${club}`, words: ['Большой зал', 'Войти'] },
  {
    name: "the hall's clock",
    address: `/external-timer?tournamentId=${tournament}`,
    words: ['Большой вечер', '300'],
  },
  { name: 'the portal', address: '/?mode=aggregator', words: ['Большой вечер'] },
  { name: 'its tournaments', address: '/tournaments?mode=aggregator', words: ['Большой вечер'] },
  { name: 'an online table', address: `/table/${table}`, member: 'player', words: ['Стол у окна'] },
  { name: "a club's app", address: `/club/${club}`, member: 'player', words: ['Большой вечер'] },
  {
    name: "the director's panel",
    address: `/club-admin?tab=tournaments&tournament=${tournament}`,
    member: 'owner',
    words: ['Большой вечер', '/300', 'Гость '],
  },
]

/** Its one script says what people come for. */
async function openPlainPage() {
  const server = createServer(({ url }, response) => {
    const isScript = url?.endsWith('.js')
    response.setHeader('content-type', `${isScript ? 'text/javascript' : 'text/html'}; charset=utf-8`)
    // The second visit can take the script from the browser's cache, but has to ask for the page
    // itself again.
    response.setHeader('cache-control', isScript ? 'max-age=600' : 'no-cache')
    // Browsers offer an element with an id as a global variable, hence the bare `root`. The script
    // stands after the element, which therefore exists when it runs.
    response.end(
      isScript
        ? 'root.innerHTML = "<p>Привет</p>"'
        : '<div id="root"></div><script src="/plain.js"></script>',
    )
  })
  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  return {
    opening: { name: 'a plain page', address, words: ['Привет'] } satisfies Opening,
    close: () => server.close(),
  }
}

const signIn = ({ url, anonKey }: Site, member: Member) =>
  openSession(url, anonKey, emailOf(member), PASSWORD)

/** In ms. What the server has written into the page for search engines doesn't count. */
async function open(page: Page, { address, words }: Opening): Promise<number> {
  const tools = await page.context().newCDPSession(page)
  // Both limits are set before navigating, so that the very first request is slowed too. They go
  // through Chromium's own protocol.
  await tools.send('Network.emulateNetworkConditions', NETWORK)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  // Goes on as soon as the answer begins. Waiting for the load event would delay the first look,
  // and a page that was ready earlier would get too late a time.
  await page.goto(address, { waitUntil: 'commit' })
  const shown = await page.waitForFunction(
    (words) => {
      const drawn = [...document.querySelectorAll('#root > :not(.opening)')]
      const text = drawn.map(({ textContent }) => textContent).join()
      // False keeps the polling going; once every word is there, the time since navigation began
      // is truthy, ends the wait and is the result. With a look every 50 ms, it can be about that
      // much too late.
      return words.every((word) => text.includes(word)) && performance.now()
    },
    words,
    { polling: 50, timeout: 120_000 },
  )
  return Number(await shown.jsonValue())
}

/** A first visit, and a second one of the same phone. */
async function visitTwice(browser: Browser, site: Site, opening: Opening) {
  const session = opening.member && (await signIn(site, opening.member))
  // Both visits share this context and with it the cache, so the second finds what the first has
  // stored. A new context for each call makes the first visit a cold one.
  const context = await openVisit(browser, site.url, session, { width: 390, height: 664 })
  const times: number[] = []
  for (let visit = 0; visit < 2; visit++) {
    const page = await context.newPage()
    times.push(await open(page, opening))
    await page.close()
  }
  await context.close()
  return times
}

async function measureOpenings(site: Site, openings: Opening[]) {
  const browser = await launchBrowser()
  const plain = await openPlainPage()
  const all = [plain.opening, ...openings]
  const least = all.map(() => [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY])
  // Goes through the whole list before repeating it, so a passing disturbance is less likely to
  // hit all tries of one page.
  for (let round = 0; round < ROUNDS; round++)
    for (const [at, opening] of all.entries()) {
      const times = await visitTwice(browser, site, opening)
      // Kept separately for each visit: 900 and 400 followed by 850 and 450 leave 850 and 400.
      least[at] = times.map((time, visit) => Math.min(time, least[at]?.[visit] ?? time))
    }
  await browser.close()
  plain.close()
  // The plain page stands first in `all`, so this is its first visit. Second visits are divided by
  // it as well: with 500 ms here, a page that takes 1500 and then 750 shows 3.0 and 1.5.
  const plainPage = least[0]?.[0] ?? 1
  console.log('\nOf use on a slow phone     first, ms    second, times a plain page')
  for (const [at, { name }] of all.entries()) {
    const times = least[at] ?? []
    const figures = [...times.map(Math.round), ...times.map((time) => (time / plainPage).toFixed(1))]
    console.log(name.padEnd(28) + figures.map((figure) => `${figure}`.padStart(10)).join(''))
  }
}

export async function benchOpenings() {
  const hall = await openHall()
  const club = await openClub(hall)
  await measureOpenings(hall, openingsOf(club))
  // Runs in the same hall, but only after the openings, so that its load doesn't fall into their
  // times.
  await benchBusyScreens(hall, club.tournament, await signIn(hall, 'owner'))
  await hall.close()
}
