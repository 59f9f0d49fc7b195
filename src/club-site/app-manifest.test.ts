/*
 * Checks which values buildManifest prefers for names, start address and icon, and what it falls
 * back on.
 */
import { expect, it } from 'vitest'
import { buildManifest } from './app-manifest.ts'

const APP = { clubId: 'c', clubName: 'Туз', primaryColor: '#fff', logoUrl: null, startUrl: '/club-admin' }
const HOME = 'https://tavrello.ru'

it('names the app as the club has set, else after the club', () => {
  expect(buildManifest(APP, { pwa_name: 'Туз онлайн' }, HOME)).toMatchObject({
    name: 'Туз онлайн',
    short_name: 'Туз',
    description: 'Туз — покерный клуб',
    start_url: `${HOME}/club-admin`,
  })
})

// Each row gives the content, the logo and the expected address; relative logos gain the origin,
// with or without a leading slash, while data addresses stay whole.
it.each([
  [{}, null, `${HOME}/pwa-192.png`],
  [{}, 'demo/logo.svg', `${HOME}/demo/logo.svg`],
  [{ pwa_icon_url: 'data:image/png;base64,AA' }, '/logo.png', 'data:image/png;base64,AA'],
])('takes the icon that was set, else the logo, else the site’s own: %j %j', (content, logoUrl, src) => {
  expect(buildManifest({ ...APP, logoUrl }, content, HOME).icons[0]?.src).toBe(src)
})
