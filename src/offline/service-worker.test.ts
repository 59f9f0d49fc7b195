/*
 * Runs the real worker script against stubbed globals and asks it for one page. Each test chooses
 * how the network answers and compares the text that comes back: the stored page with its mark, or
 * the server's own without it.
 */
import { expect, it, vi } from 'vitest'

const html = { headers: { 'content-type': 'text/html' } }
const page = '<html><div id="root"></div></html>'

/** The worker with the page stored, on a network that answers so. */
async function openPage(answer: () => Promise<Response>) {
  // The worker registers its listeners while it loads; they are caught here to be called by hand.
  const handlers: Record<string, (event: object) => void> = {}
  vi.stubGlobal('FILES', ['/index.html?1'])
  vi.stubGlobal('self', {
    location: { origin: 'http://club' },
    importScripts() {},
    addEventListener: (name: string, handler: (event: object) => void) => {
      handlers[name] = handler
    },
  })
  vi.stubGlobal('caches', {
    match: async (place: string) => (place === '/index.html?1' ? new Response(page, html) : undefined),
  })
  vi.stubGlobal('fetch', answer)
  // Without this a second import would give the cached module, and no listener would reach the new
  // handlers.
  vi.resetModules()
  await import('./service-worker.ts')
  const request = { url: 'http://club/club-admin', method: 'GET', mode: 'navigate' }
  // The promise's own resolve plays respondWith, and so waits for the answer the worker passes in.
  const shown = await new Promise<Response>((respondWith) => handlers.fetch?.({ request, respondWith }))
  return shown.text()
}

// The four cases take different ways to the stored page: a rejected fetch, a status from 502 to
// 504, HTML without id="root", and the patience of 2500 ms, which this last case really waits out.
it.each<[string, () => Promise<Response>]>([
  ['nothing can be reached', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['a proxy says that the server is away', async () => new Response('Bad Gateway', { status: 502 })],
  ['a hotel wants its guests to sign in', async () => new Response('<h1>Wi-Fi</h1>', html)],
  ['nothing answers', () => new Promise(() => {})],
])('opens the stored page, marked as such, when %s', async (_, answer) => {
  expect(await openPage(answer)).toBe(page.replace('<html', '<html data-stored'))
})

it('opens the server’s own page as long as it is there', async () => {
  // It still contains id="root", by which the worker knows its own page and passes it on
  // unchanged.
  const newest = page.replace('</div>', 'new</div>')
  expect(await openPage(async () => new Response(newest, html))).toBe(newest)
})
