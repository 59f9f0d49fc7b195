/*
 * Measures how much JavaScript a visitor with an empty cache downloads on several public pages of
 * a running backend, and prints a row for each. One browser serves all visits, but each has its
 * own context, so files cached by one can't make the next look smaller. A total above the limit is
 * only marked in its row and stops nothing.
 */
import { chromium } from '@playwright/test'
import { findBrowser } from '../../e2e/browser.ts'
import type { TestBackend } from './testing.ts'

/** In KB, compressed: what a first visit may load on any public address. */
const MOST = 200

/** Opens public pages as new visitors do, and adds up the scripts that travel. */
export async function benchVisits({ url, players }: Pick<TestBackend, 'url' | 'players'>, club?: string) {
  const pages = {
    platform: '/',
    portal: '/?mode=aggregator',
    'sign in': '/auth',
    'a player': `/player/${players.player}`,
    'a club': club && `/club/${club}`,
    'a club’s host': '/?subdomain=polnoch',
  }
  const browser = await chromium.launch({ executablePath: findBrowser() })
  console.log('\nScripts of a first visit        KB     files')
  for (const [name, path] of Object.entries(pages)) {
    // Without a `club` its path is undefined, and the row is left out.
    if (!path) continue
    const visit = await browser.newContext()
    const page = await visit.newPage()
    // Playwright gives sizes asynchronously, so promises are gathered here and awaited before the
    // context closes.
    const sizes: Promise<number>[] = []
    page.on('requestfinished', (request) => {
      if (request.resourceType() === 'script')
        sizes.push(request.sizes().then(({ responseBodySize }) => responseBodySize))
    })
    await page.goto(url + path)
    await page.locator('h1').first().waitFor()
    await page.waitForLoadState('networkidle')
    const total = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1024
    const figures = [total.toFixed(0), String(sizes.length)].map((figure) => figure.padStart(10)).join('')
    console.log(name.padEnd(24), figures, total > MOST ? `  more than ${MOST}` : '')
    await visit.close()
  }
  await browser.close()
}
