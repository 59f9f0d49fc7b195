import { signInToBackend } from '../backend.ts'
import { expect, test } from '../test.ts'

test.use({ isGreeted: true })

/** In KB, compressed and with their headers: the scripts of a first visit, until the page is still. */
const MOST = 200

const PORTAL = [
  '',
  'tournaments',
  'rating',
  'cross-rating',
  'clans',
  'calendar',
  'map',
  'about',
  'gallery',
  'blog',
]
const PAGES = [
  ...['/', '/features/timer', '/download', '/auth', '/terms', '/telegram'],
  ...PORTAL.map((page) => `/${page}?mode=aggregator`),
]

test('a first visit loads little, whatever the address', async ({ browser, request }) => {
  const { read } = await signInToBackend(request)
  const [club] = await read('clans?name=eq.Полночь&select=id,subdomain')
  const [player] = await read('players?games_played=gt.5&bot_kind=is.null&select=id&limit=1')
  const weights: Record<string, number> = {}
  for (const address of [
    ...PAGES,
    `/player/${player.id}`,
    `/club/${club.id}`,
    `/?subdomain=${club.subdomain}`,
  ]) {
    const page = await browser.newPage()
    await page.goto(address, { waitUntil: 'networkidle' })
    let sizes: number[] = []
    // What a page loads at last may itself ask for more.
    await expect(async () => {
      const before = sizes.length
      sizes = await page.evaluate(() =>
        performance
          .getEntriesByType('resource')
          .filter(({ name }) => name.endsWith('.js'))
          .map((file) => (file as PerformanceResourceTiming).transferSize),
      )
      expect(sizes.length).toBe(before)
    }).toPass({ intervals: [1500] })
    // The greeting has let the visitor in.
    await expect(page.getByText('Загрузка системы')).toHaveCount(0)
    weights[address] = Math.round(sizes.reduce((sum, size) => sum + size, 0) / 1024)
    await page.close()
  }
  console.log('Scripts of a first visit, KB:', weights)
  expect(Object.entries(weights).filter(([, weight]) => weight > MOST)).toEqual([])
  // Were they not told, everything would pass.
  expect(Math.min(...Object.values(weights))).toBeGreaterThan(50)
})
