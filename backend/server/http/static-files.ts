import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import type { IncomingHttpHeaders } from 'node:http'
import { extname, join, normalize, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { siteName } from '../../../src/core/site/platform-name.ts'
import { MAP_TILES } from '../../../src/core/site/settings.ts'
import { learnPlatform, tellsOfCookies } from '../../functions/shared/platform.ts'
import { createPages } from '../pages/service.ts'
import { writePageHead } from '../pages/write-head.ts'
import type { Settings } from '../settings.ts'
import { chooseEncoding, compress } from './compression.ts'
import { json, type Outgoing } from './exchange.ts'

export const builtFolder = fileURLToPath(new URL('../../../dist', import.meta.url))

const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.m4a': 'audio/mp4',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.ogg': 'audio/ogg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.xml': 'application/xml; charset=utf-8',
}
/** The page learns here, not at build time, which backend it belongs to: one build serves every place. */
export function settingsScript(settings: Settings): string {
  const page = {
    siteNames: { platform: siteName('platform'), aggregator: siteName('aggregator') },
    tellsOfCookies: tellsOfCookies() || undefined,
    backendUrl: settings.backendUrl,
    legacyBackendUrl: settings.legacyBackendUrl || undefined,
    anonKey: settings.backendAnonKey,
    portalDomain: settings.portalDomain || undefined,
    platformDomain: settings.platformDomain || undefined,
    hostingDomain: settings.hostingDomain || undefined,
    serverAddress: process.env.SERVER_ADDRESS || undefined,
    vkAppId: process.env.VK_APP_ID,
    pushKey: process.env.VAPID_PUBLIC_KEY || undefined,
    telegramCommunity: process.env.TELEGRAM_COMMUNITY || undefined,
    downloadUrl: process.env.DOWNLOAD_URL || undefined,
    gameServerUrl: process.env.GAME_SERVER_URL || undefined,
    mapTiles: process.env.MAP_TILES || undefined,
    mapSearch: process.env.MAP_SEARCH || undefined,
  }
  return `window.__TAVRELLO__=${JSON.stringify(page).replaceAll('<', '\\u003c')}`
}

/** The counters that the console offers. */
const COUNTERS =
  'https://mc.yandex.ru https://mc.yandex.com https://www.facebook.com https://*.google-analytics.com https://*.googletagmanager.com'

/** Whoever a page loads a picture from learns who looks at it, and clubs write addresses of their own. */
function picturePolicy({ backendUrl, legacyBackendUrl, platformDomain, portalDomain }: Settings): string {
  const tiles = (process.env.MAP_TILES || MAP_TILES).replace('{s}', '*')
  const own = [backendUrl, legacyBackendUrl, /^https?:\/\/[^/]+/.exec(tiles)?.[0]]
  const domains = [platformDomain, portalDomain].filter(Boolean).map((domain) => `https://${domain}`)
  const hosts = [...own, ...domains, COUNTERS, process.env.PICTURE_HOSTS].filter(Boolean).join(' ')
  return `img-src 'self' data: blob: ${hosts}; media-src 'self' data: blob: ${backendUrl}`.trim()
}

const hash = (text: string) => createHash('sha1').update(text).digest('base64url').slice(0, 12)

/** The built application. Every path without a file of its own is a screen, so it gets the page. */
export function createStaticFiles(settings: Settings, folder = builtFolder) {
  const root = normalize(folder) + sep
  const policy = picturePolicy(settings)
  const pages = createPages(settings, folder)
  // Compressed once for each encoding; a new build has new times and so new entries.
  const ready = new Map<string, Promise<Uint8Array>>()

  async function findFile(path: string) {
    let decoded: string
    try {
      decoded = decodeURIComponent(path)
    } catch {
      return null
    }
    // Browsers and search engines ask for it by this name, whatever a page says.
    const file = normalize(join(root, decoded === '/favicon.ico' ? 'icon.ico' : decoded))
    if (!file.startsWith(root) || decoded.includes('\0')) return null
    const found = await stat(file).catch(() => null)
    return found?.isFile() ? { file, version: `${found.size}-${Math.round(found.mtimeMs)}` } : null
  }

  const readPage = async (file: string) =>
    (await readFile(file))
      .toString()
      .replace('<head>', () => `<head><script>${settingsScript(settings)}</script>`)

  async function load(file: string, type: string, encoding: string): Promise<Uint8Array> {
    // The build has compressed its own files already.
    const copy = encoding === 'br' && (await readFile(`${file}.br`).catch(() => null))
    if (copy) return copy
    const body = type.startsWith('text/html') ? Buffer.from(await readPage(file)) : await readFile(file)
    return compress(body, encoding, 9)
  }

  /** The application's page with the head of what is found at the address. */
  async function answerPage(
    file: string,
    path: string,
    search: string,
    headers: IncomingHttpHeaders,
  ): Promise<Outgoing<string | Uint8Array>> {
    const found = await pages.describe(path, search, headers)
    if (found.movedTo) return { status: 302, headers: { location: found.movedTo + path + search } }
    const page = writePageHead(await readPage(file), found)
    const type = 'text/html; charset=utf-8'
    const encoding = chooseEncoding(type, headers)
    const etag = `"${hash(page)}${encoding}"`
    const shared = {
      'content-type': type,
      'cache-control': 'no-cache',
      'content-security-policy': policy,
      vary: 'accept-encoding',
      etag,
    }
    if (headers['if-none-match'] === etag) return { status: 304, headers: shared }
    return {
      status: found.isMissing ? 404 : 200,
      headers: { ...shared, ...(encoding && { 'content-encoding': encoding }) },
      body: await compress(Buffer.from(page), encoding, 1),
    }
  }

  return async (
    method: string,
    path: string,
    headers: IncomingHttpHeaders,
    search = '',
  ): Promise<Outgoing<string | Uint8Array>> => {
    if (method !== 'GET' && method !== 'HEAD') return json(405, { message: `${method} is not possible here` })
    const own = await pages.writeFile(path, search, headers).catch((error: Error) => {
      console.warn(`[Pages] no ${path}:`, error.message)
    })
    // Search engines keep what they know, and ask again later.
    if (own === undefined) return { status: 503, headers: { 'retry-after': '600' } }
    if (own !== null)
      return { status: 200, headers: { 'content-type': contentTypes[extname(path)] ?? '' }, body: own }
    // A page has one address; a line that begins with two slashes would name another host, and thousands in a row would
    // keep the search for a page busy.
    const plain = path.replace(/[/\\]+/g, '/').replace(/(?<=.)\/$/, '')
    if (plain !== path) return { status: 301, headers: { location: plain + search } }
    const isFileName = /\.[a-z0-9]{2,11}$/i.test(path)
    const found = (await findFile(path)) ?? (isFileName ? null : await findFile('/index.html'))
    if (!found) return { status: 404, headers: { 'content-type': 'text/plain' }, body: 'Not found' }
    if (!isFileName) return answerPage(found.file, path, search, headers)

    const type = contentTypes[extname(found.file).toLowerCase()] ?? 'application/octet-stream'
    const encoding = chooseEncoding(type, headers)
    const isPage = type.startsWith('text/html')
    if (isPage) await learnPlatform()
    const etag = `"${found.version}-${isPage ? hash(settingsScript(settings)) : ''}${encoding}"`
    const shared: Record<string, string> = {
      'content-type': type,
      // Built files carry a hash of their content in the name; all other names stay when the content changes.
      'cache-control': path.startsWith('/built/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      vary: 'accept-encoding',
      etag,
    }
    if (headers['if-none-match'] === etag) return { status: 304, headers: shared }
    const key = `${found.file} ${etag}`
    let body = ready.get(key)
    if (!body) {
      body = load(found.file, type, encoding)
      ready.set(key, body)
      body.catch(() => ready.delete(key))
    }
    return {
      status: 200,
      headers: { ...shared, ...(encoding ? { 'content-encoding': encoding } : { 'accept-ranges': 'bytes' }) },
      body: await body,
    }
  }
}
