import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { VitePWA } from 'vite-plugin-pwa'
import { screens } from './src/ui/screens.ts'

/**
 * Runs inside the service worker, so it may use nothing from here. The page always comes from the server, which
 * alone knows the newest one. The stored copy stands in, marked as such, when no answer comes or somebody else
 * gives it: a proxy whose server is away, or the network of a hotel.
 */
async function openPage({ request }: { request: Request }): Promise<Response> {
  async function readStored() {
    const page = await caches.match('/index.html', { ignoreSearch: true })
    if (!page) return undefined
    const text = (await page.text()).replace('<html', '<html data-stored')
    return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8' } })
  }
  async function isOwn(answer: Response) {
    if (answer.status >= 502 && answer.status <= 504) return false
    const isPage = answer.headers.get('content-type')?.startsWith('text/html')
    return !isPage || (await answer.clone().text()).includes('id="root"')
  }
  const answer = fetch(request).then(
    async (given) => ((await isOwn(given)) ? given : ((await readStored()) ?? given)),
    async () => (await readStored()) ?? Response.error(),
  )
  const patience = new Promise((passed) => setTimeout(passed, 2500)).then(readStored)
  return (await Promise.race([answer, patience])) ?? answer
}

const serviceWorker = VitePWA({
  // The page registers the worker itself and lets a new version wait for its moment.
  injectRegister: false,
  manifest: false,
  workbox: {
    importScripts: ['/sw-push.js'],
    clientsClaim: true,
    globPatterns: ['index.html', 'built/*.{js,css,woff2}', 'built/brennick-*.png', 'pwa-*.png'],
    // Answers of the backend are never stored: neither these files nor the pages below are among them.
    navigateFallback: null,
    directoryIndex: null,
    runtimeCaching: [
      {
        urlPattern: ({ request, url }) =>
          request.mode === 'navigate' &&
          !/^\/(rest|auth|storage|functions|realtime)\/v1\//.test(url.pathname),
        handler: openPage,
      },
    ],
  },
})

/** Puts the widths of `screens.ts` into `@media (--phone)`. */
const namedScreens = {
  postcssPlugin: 'named-screens',
  AtRule: {
    media(rule: { params: string }) {
      const params = rule.params.replace(/\(--(\w+)\)/g, (_, name) => {
        if (name in screens) return screens[name as keyof typeof screens]
        throw new Error(`No such screen: ${name}`)
      })
      if (params !== rule.params) rule.params = params
    },
  },
}

/**
 * Left alone, the bundler makes a file of every icon and control that two screens share, and a panel fetches over a
 * hundred of them. A part belongs to the first group that matches, together with what it imports.
 */
const sharedFiles = [
  { name: 'start', tags: ['$initial' as const], priority: 3 },
  // What a first visit shows, so that it needs nothing of the groups below.
  {
    name: 'home',
    test: /\/src\/(app\/(home\/|ClubDomainApp)|club-site\/ClubMobileSite|portal\/home|tournament\/schedule\/|core\/shell\/S)/,
    priority: 2,
  },
  { name: 'icons', test: /lucide-react/, minShareCount: 2, priority: 1 },
  { name: 'common', minShareCount: 6 },
]

export default defineConfig({
  plugins: [react(), serviceWorker],
  css: { postcss: { plugins: [namedScreens] } },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Apart from `public/assets`, whose names stay when a picture changes.
  build: {
    target: 'es2022',
    assetsDir: 'built',
    chunkSizeWarningLimit: 700,
    rolldownOptions: { output: { codeSplitting: { groups: sharedFiles } } },
  },
})
