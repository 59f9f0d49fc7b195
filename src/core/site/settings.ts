/** What the server that serves the page tells it about the backend. */
interface PageSettings {
  siteNames?: Record<'platform' | 'aggregator', string>
  tellsOfCookies?: boolean
  backendUrl?: string
  legacyBackendUrl?: string
  anonKey?: string
  portalDomain?: string
  platformDomain?: string
  hostingDomain?: string
  serverAddress?: string
  vkAppId?: string
  pushKey?: string
  telegramCommunity?: string
  downloadUrl?: string
  gameServerUrl?: string
  mapTiles?: string
  mapSearch?: string
}

export const given = (globalThis as { __TAVRELLO__?: PageSettings }).__TAVRELLO__ ?? {}

/** Without an address of its own the backend is the server that sent the page. */
export const BACKEND_URL = given.backendUrl || globalThis.location?.origin || 'http://localhost'
/** Where the backend was before: stored addresses of files may still name it. */
export const LEGACY_BACKEND_URL = given.legacyBackendUrl || BACKEND_URL
export const BACKEND_ANON_KEY = given.anonKey ?? ''
/** Whether public pages say that they keep something on the device. */
export const TELLS_OF_COOKIES = given.tellsOfCookies ?? false
/** The platform's application at VK, for signing in. */
export const VK_APP_ID = given.vkAppId ?? ''
/** The public key of those who send pushes; empty: nobody does. */
export const PUSH_KEY = given.pushKey ?? ''
/** Where the platform's players and clubs talk to each other; empty: nowhere yet. */
export const TELEGRAM_COMMUNITY = given.telegramCommunity ?? ''

/** The folder with the desktop application's installers and the description of the newest; empty: none are offered. */
export const DOWNLOAD_BASE_URL = (given.downloadUrl ?? '').replace(/\/+$/, '')

/** Where the online tables are dealt; empty: at this site's own address. */
export const GAME_SERVER_URL = given.gameServerUrl ?? ''

/** Where the pieces of maps come from. */
export const MAP_TILES = given.mapTiles || 'https://{s}.tile.openstreetmap.org/{z}/{x}/{y}.png'
/** The web map that finds the text put behind it, and the way there. */
export const MAP_SEARCH = given.mapSearch || 'https://yandex.ru/maps/?text='

/** The server knows them from its own environment. */
const environment = globalThis.process?.env ?? {}

/** The sites that one deployment serves, told apart by the host of the address. */
export const PORTAL_DOMAIN = given.portalDomain || environment.PORTAL_DOMAIN || 'kortaro.ru'
export const PLATFORM_DOMAIN = given.platformDomain || environment.PLATFORM_DOMAIN || 'tavrello.ru'
export const HOSTING_DOMAIN = given.hostingDomain || environment.HOSTING_DOMAIN || 'hosting.example'

/** Where a club's own domain has to lead. */
export const SERVER_ADDRESS = given.serverAddress ?? '127.0.0.1'

export const PLATFORM_ADDRESS = `https://${PLATFORM_DOMAIN}`
export const PORTAL_ADDRESS = `https://${PORTAL_DOMAIN}`
