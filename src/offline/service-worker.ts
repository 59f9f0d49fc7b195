/**
 * Keeps the application on the device: the whole of it where somebody directs, elsewhere what has been used. What the backend
 * answers is never among it.
 */
export {}

interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void
}
interface FetchEvent extends LastingEvent {
  request: Request
  respondWith(answer: Promise<Response>): void
}
/** Where each file of this version is stored: under its path, with a mark of its content where the name doesn't tell. */
declare const FILES: string[]
declare const self: {
  importScripts(address: string): void
  skipWaiting(): Promise<void>
  clients: { claim(): Promise<void> }
  location: Location
  addEventListener(type: 'install' | 'activate', listener: (event: LastingEvent) => void): void
  addEventListener(type: 'fetch', listener: (event: FetchEvent) => void): void
  addEventListener(type: 'message', listener: (event: LastingEvent & MessageEvent) => void): void
}

const isWhole = self.location.search !== '?used'
/** Each has its own: what the other one kept goes with it. */
const STORE = isWhole ? 'whole' : 'used'
/** One after another, they would take as many trips to the server as there are files. */
const AT_ONCE = 8
/** A page that comes later than this is taken from the device. */
const PATIENCE_MS = 2500

const PAGE = '/index.html'
const BACKEND = /^\/(rest|auth|storage|functions|realtime)\/v1\//

/** By their paths. Two versions lie side by side until the older one is left. */
const places = new Map(FILES.map((place) => [place.replace(/\?.*/, ''), place]))

const isHtml = (answer: Response) => answer.headers.get('content-type')?.startsWith('text/html') ?? false

/** A proxy answers for a server that is away, and the network of a hotel for everybody. */
async function isOwnPage(answer: Response) {
  if (answer.status >= 502 && answer.status <= 504) return false
  return !isHtml(answer) || (await answer.clone().text()).includes('id="root"')
}

const placeOf = ({ url }: Request) => url.slice(self.location.origin.length)

/** What a file is called in every version. */
const nameOf = (path: string) => path.replace(/-[\w-]{8}(\.\w+)$|\?.*/, '$1')

/** The page, and of this version what the device has of an earlier one. */
async function storeVersion() {
  const stored = await (await caches.open(STORE)).keys()
  const used = new Set(stored.map((file) => nameOf(placeOf(file))))
  await storeFiles([...places.keys()].filter((path) => isWhole || path === PAGE || used.has(nameOf(path))))
}

async function storeFiles(paths: string[]) {
  const store = await caches.open(STORE)
  const stored = new Set((await store.keys()).map(placeOf))
  const missing = paths.filter((path) => !stored.has(places.get(path) ?? path))
  async function storeNext() {
    for (let path = missing.pop(); path; path = missing.pop()) {
      const place = places.get(path) ?? path
      // On a slow line that takes minutes, and whoever presses something goes first.
      const answer = await fetch(path, { cache: path === place ? 'default' : 'reload', priority: 'low' })
      const isRight = answer.ok && isHtml(answer) === (path === PAGE) && (await isOwnPage(answer))
      if (!isRight) throw new Error(`${path} did not come`)
      await store.put(place, answer)
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, storeNext))
}

async function forgetOlderVersions() {
  for (const name of await caches.keys()) if (name !== STORE) await caches.delete(name)
  const store = await caches.open(STORE)
  const current = new Set(places.values())
  for (const file of await store.keys()) if (!current.has(placeOf(file))) await store.delete(file)
  await self.clients.claim()
}

/** The page learns by the mark that no server was there. */
async function readStoredPage() {
  const page = await caches.match(places.get(PAGE) ?? PAGE)
  if (!page) return undefined
  const text = (await page.text()).replace('<html', '<html data-stored')
  return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8' } })
}

/** The page comes from the server, which alone knows the newest one, as long as it is there. */
async function openPage(request: Request): Promise<Response> {
  const answer = fetch(request).then(
    async (given) => ((await isOwnPage(given)) ? given : ((await readStoredPage()) ?? given)),
    async () => (await readStoredPage()) ?? Response.error(),
  )
  const patience = new Promise((passed) => setTimeout(passed, PATIENCE_MS)).then(readStoredPage)
  return (await Promise.race([answer, patience])) ?? answer
}

async function openFile(request: Request, place: string) {
  const stored = await caches.match(place)
  if (stored) return stored
  const answer = await fetch(request)
  if (answer.status === 200 && !isHtml(answer)) {
    const copy = answer.clone()
    caches
      .open(STORE)
      .then((store) => store.put(place, copy))
      .catch(() => {})
  }
  return answer
}

self.importScripts('/sw-push.js')
self.addEventListener('install', (event) => event.waitUntil(storeVersion()))
self.addEventListener('activate', (event) => event.waitUntil(forgetOlderVersions()))
self.addEventListener('message', (event) => {
  const { type, paths = [] } = event.data ?? {}
  if (type === 'SKIP_WAITING') self.skipWaiting()
  // What doesn't come now is stored when it is used again.
  if (type === 'USED')
    event.waitUntil(storeFiles(paths.filter((path: string) => places.has(path))).catch(() => {}))
})
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (origin !== self.location.origin || request.method !== 'GET') return
  const place = places.get(pathname)
  if (request.mode === 'navigate') {
    if (!BACKEND.test(pathname)) event.respondWith(openPage(request))
  } else if (place) event.respondWith(openFile(request, place))
})
