import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import pg from 'pg'
import { readPassword } from '../../backend/server/postgres/folder.ts'
import { findBrowser } from '../browser.ts'
import { expect, type Page, test } from '../test.ts'

// Every site stands on this machine.
const args = ['--disable-gpu', '--host-resolver-rules=MAP * 127.0.0.1']
test.use({ launchOptions: { executablePath: findBrowser(), args } })

/** A domain of a club's own is stored only once it leads here, which no name does that a test could take. */
async function foundClubs(mark: string) {
  const folder = join(process.env.E2E_DATA_DIR ?? '', 'postgres')
  const port = Number((await readFile(join(folder, 'data/postmaster.pid'), 'utf8')).split('\n')[3])
  const password = await readPassword(folder)
  const database = new pg.Client({
    host: '127.0.0.1',
    port,
    user: 'postgres',
    database: 'postgres',
    password,
  })
  await database.connect()
  const { rows } = await database.query(
    `insert into clans (name, subdomain, custom_domain, custom_domain_verified, is_public, city) values
       ('Туз ' || $1, 'ace-' || $1, $1 || '.xn--90ard6a.xn--p1ai', true, true, 'Казань'),
       ('Дама ' || $1, 'queen-' || $1, null, false, true, null),
       ('Валет ' || $1, null, null, false, true, null),
       ('Тайный ' || $1, 'hidden-' || $1, null, false, false, null)
     returning id`,
    [mark],
  )
  const player = await database.query(
    'insert into players (name, elo_rating, games_played) values ($1, 1700, 9) returning id',
    [mark],
  )
  await database.end()
  return [...rows, ...player.rows].map(({ id }) => id as string)
}

/** The head of the open page, or that of a text. */
const readHead = (page: Page, served?: string) =>
  page.evaluate((served) => {
    const { head } = served ? new DOMParser().parseFromString(served, 'text/html') : document
    const tags = [...head.querySelectorAll('meta')].map((tag) => [
      tag.getAttribute('name') ?? tag.getAttribute('property'),
      tag.content,
    ])
    return {
      title: head.querySelector('title')?.textContent,
      canonical: head.querySelector('link[rel="canonical"]')?.getAttribute('href'),
      data: JSON.parse(head.querySelector('script[type="application/ld+json"]')?.textContent ?? 'null'),
      ...Object.fromEntries(
        tags.filter(([name]) =>
          /^(og|twitter|geo)\b|^(description|keywords|robots|author)$/.test(name ?? ''),
        ),
      ),
    }
  }, served)

test('each page has one name, and its head says the same before and after the scripts ran', async ({
  page,
}) => {
  const mark = `m${Date.now()}`
  const [ace, queen, jack, hidden, player] = await foundClubs(mark)
  const own = `${mark}.xn--90ard6a.xn--p1ai`
  const gone = '00000000-0000-4000-8000-000000000000'
  const rows: [opened: string, name: string | null][] = [
    ['tavrello.ru/?utm_source=mail', 'https://tavrello.ru/'],
    ['www.tavrello.ru/', 'https://tavrello.ru/'],
    ['tavrello.ru/features/timer/?yclid=1', 'https://tavrello.ru/features/timer'],
    ['tavrello.ru/privacy', 'https://tavrello.ru/privacy'],
    ['kortaro.ru/', 'https://kortaro.ru/'],
    ['kortaro.ru/clans/', 'https://kortaro.ru/clans'],
    ['kortaro.ru/clans?q=туз', 'https://kortaro.ru/clans'],
    [`kortaro.ru/tournaments?tournamentId=${gone}&utm_medium=cpc`, 'https://kortaro.ru/tournaments'],
    ['kortaro.ru/blog?q=блеф', 'https://kortaro.ru/blog'],
    ['kortaro.ru/blog?q=турнир&post=1', 'https://kortaro.ru/blog?post=1'],
    [`kortaro.ru/player/${player}?from=chat`, `https://kortaro.ru/player/${player}`],
    [`${own}/`, `https://${own}/`],
    [`${own}/?tab=rating`, `https://${own}/`],
    [`ace-${mark}.kortaro.ru/`, `https://${own}/`],
    [`ace-${mark}.tavrello.ru/?utm_source=vk`, `https://${own}/`],
    [`kortaro.ru/club/${ace}`, `https://${own}/`],
    [`queen-${mark}.kortaro.ru/`, `https://queen-${mark}.tavrello.ru/`],
    [`tavrello.ru/club/${queen}/`, `https://queen-${mark}.tavrello.ru/`],
    [`queen-${mark}.kortaro.ru/terms`, 'https://kortaro.ru/terms'],
    [`kortaro.ru/club/${jack}`, `https://tavrello.ru/club/${jack}`],
    [`hidden-${mark}.kortaro.ru/`, null],
    [`tavrello.ru/club/${hidden}`, null],
    [`kortaro.ru/club/${hidden}`, null],
    [`tavrello.ru/club/${gone}`, null],
    [`moved-${mark}.kortaro.ru/`, null],
  ]
  // Whoever writes the head anew takes this away.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      const name = document.querySelector('link[rel="canonical"]')
      if (!name) return
      observer.disconnect()
      name.setAttribute('href', 'served')
    }).observe(document, { childList: true, subtree: true })
  })
  for (const [opened, name] of rows) {
    const [host, ...path] = opened.split('/')
    const answer = await page.goto(`http://${host}:${process.env.E2E_PORT}/${path.join('/')}`)
    const served = await readHead(page, await answer?.text())
    expect.soft(served.robots, opened).toBe(name ? 'index, follow' : 'noindex, nofollow')
    if (name) expect.soft(served.canonical, opened).toBe(name)
    if (answer?.status() === 404) continue
    await expect(page.locator('link[rel="canonical"]'), opened).not.toHaveAttribute('href', 'served')
    expect.soft(await readHead(page), opened).toEqual(served)
  }
})
