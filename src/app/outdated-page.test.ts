/*
 * Runs the real `renewOutdatedPage` against a browser made of stubs and counts how often it
 * reloads the page. Each case differs in what `fetch` answers, for the start page and for the
 * missing file; the file is reported missing three times in a row.
 */
import { expect, it, vi } from 'vitest'

const DIALOG = 'http://club/built/Dialog.js'
const leadBack = vi.fn()

/** The page as this script has started it, with a file that it can't fetch. */
async function missFile(answer: (address: string) => Promise<Response>) {
  const reload = vi.fn()
  let miss: ((event: object) => Promise<void>) | undefined
  // Keeps the time of the last reload between the three misses, as the tab's storage would.
  const kept = new Map<string, string>()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('history', { replaceState: leadBack })
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  })
  vi.stubGlobal('document', {
    documentElement: { hasAttribute: () => false },
    addEventListener() {},
    // The script that this page was started with. The page counts as outdated when the fetched
    // HTML doesn't name it.
    querySelector: () => ({ getAttribute: () => '/built/old.js' }),
  })
  vi.stubGlobal('window', {
    // Keeping the listener lets the test call it and await its promise, which dispatching an event
    // would not give back.
    addEventListener: (_: string, listener: typeof miss) => {
      miss = listener
    },
  })
  vi.stubGlobal('fetch', answer)
  // The script's name and the note of an earlier miss live in module variables; a fresh import
  // keeps one case from changing the next.
  vi.resetModules()
  const { renewOutdatedPage } = await import('./outdated-page.ts')
  renewOutdatedPage()
  const payload = new TypeError(`Failed to fetch dynamically imported module: ${DIALOG}`)
  // The first miss asks only for the version, the second also for the file itself. A third, within
  // a minute of a reload, must not cause another: page('old', true) reloads at the second and
  // stops there.
  for (let time = 0; time < 3; time++) await miss?.({ payload })
  return reload.mock.calls.length
}

/**
 * 'old' matches the stubbed script and 'new' doesn't; `hasDialog` decides whether the missing file
 * can be fetched after all.
 */
const page =
  (script: string, hasDialog = false) =>
  async (address: string) =>
    address === DIALOG
      ? new Response('', { status: hasDialog ? 200 : 404 })
      : new Response(`<div id="root"></div><script type="module" src="/built/${script}.js"></script>`)

it.each([
  ['once when the server has a newer one', page('new'), 1],
  ['once when the file is there, but the browser no longer asks for it', page('old', true), 1],
  ['not when the file is missing for another reason', page('old'), 0],
  ['not when nothing answers', () => Promise.reject(new TypeError('Failed to fetch')), 0],
  ['not when the network of a hotel answers', async () => new Response('<h1>Wi-Fi</h1>'), 0],
])('a page that misses a file loads itself anew %s', async (_, answer, times) => {
  expect(await missFile(answer)).toBe(times)
})

it('leads nobody back who has gone on to another page meanwhile', async () => {
  // The path changes while the answer is on its way, after the listener has noted the former one.
  const goOn = (address: string) => {
    location.pathname = '/blog'
    return page('new')(address)
  }
  // The cases above share this mock and do call it, so their calls have to go first.
  leadBack.mockClear()
  expect(await missFile(goOn)).toBe(1)
  expect(leadBack).not.toHaveBeenCalled()
})
