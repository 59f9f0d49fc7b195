import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { VitePWA } from 'vite-plugin-pwa'
import { screens } from './src/ui/screens.ts'

const serviceWorker = VitePWA({
  // The page registers the worker itself and lets a new version wait for its moment.
  injectRegister: false,
  manifest: false,
  strategies: 'injectManifest',
  srcDir: 'src/offline',
  filename: 'service-worker.ts',
  injectManifest: {
    globPatterns: [
      'index.html',
      'built/*.{js,css,woff2}',
      'built/brennick-*.png',
      'pwa-*.png',
      'assets/*.png',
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
    test: /\/src\/(app\/(home\/|ClubDomainApp)|club-site\/ClubMobileSite|portal\/home\/[\w-]+\.|tournament\/schedule\/|core\/shell\/S)/,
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
